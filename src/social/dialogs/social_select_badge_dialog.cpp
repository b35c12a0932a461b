#include "social/dialogs/social_select_badge_dialog.h"

#include "engine/fields.h"
#include "engine/sprite.h"
#include "social/badges.h"

namespace game {
namespace {

const engine::Register<SocialSelectBadgeDialog> dialog{"SocialSelectBadgeDialog"};
const engine::Register<BadgeButton> button{"BadgeButton"};
const engine::Register<SelectBadgeRow> row{"SelectBadgeRow"};

constexpr float RowHeight = 1.85f, BottomPadding = 0.33f;
constexpr engine::Vec3 FirstRow{-3.36f, 0.66f, 0};

}  // namespace

void SocialSelectBadgeDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("ScrollContoller", ScrollContoller);
  fields("RowPrefab", RowPrefab);
}

// Fills the rows with badges. Hides the unused buttons of the last row.
void SocialSelectBadgeDialog::DialogCreated() {
  const std::vector<engine::Picture> badges =
      Badges::Instance() ? Badges::Instance()->BadgeSprites : std::vector<engine::Picture>();
  size_t shown = 0;
  int rows = 0;
  for (; shown < badges.size(); ++rows) {
    const engine::Vec3 position = FirstRow - engine::Vec3(0, RowHeight * float(rows), 0);
    const engine::Node& node = ScrollContoller->AddItemFromTemplate(position, *RowPrefab, 1);
    for (const auto& badge : node.Get<SelectBadgeRow>()->BadgeButtons) {
      badge->Host().SetActive(shown < badges.size());
      if (shown < badges.size()) badge->BadgeSpriteRenderer->Picture = badges[shown++];
    }
  }
  ScrollContoller->SetContentSize(RowHeight * float(rows) + BottomPadding, false);
  SimpleDialog::DialogCreated();
}

void SocialSelectBadgeDialog::BadgeSelected(const std::string& name) {
  if (OnBadgeSelected) OnBadgeSelected(name);
  Close();
}

void BadgeButton::Describe(engine::Fields& fields) {
  EventBasedSpriteButton::Describe(fields);
  fields("BadgeSpriteRenderer", BadgeSpriteRenderer);
}

void BadgeButton::OnCreated() {
  EventBasedSpriteButton::OnCreated();
  OnClick = engine::Action(*this, [this] { Clicked(); });
}

void BadgeButton::Clicked() {
  Host().GetInParents<SocialSelectBadgeDialog>()->BadgeSelected(BadgeSpriteRenderer->Picture.Name());
}

void SelectBadgeRow::Describe(engine::Fields& fields) { fields("BadgeButtons", BadgeButtons); }

}  // namespace game
