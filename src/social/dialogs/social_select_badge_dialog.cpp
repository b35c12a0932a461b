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

void SocialSelectBadgeDialog::DialogCreated() {
  const std::vector<engine::Picture> badges =
      Badges::Instance() ? Badges::Instance()->BadgeSprites : std::vector<engine::Picture>();
  int rows = 0;
  for (size_t shown = 0; shown < badges.size(); ++rows) {
    const engine::Vec3 position = FirstRow - engine::Vec3(0, RowHeight * float(rows), 0);
    const engine::Node& node = ScrollContoller->AddItemFromTemplate(position, *RowPrefab, 1);
    SelectBadgeRow& badgeRow = *node.Get<SelectBadgeRow>();
    badgeRow.Show(std::span(badges).subspan(shown));
    shown += badgeRow.BadgeButtons.size();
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

void SelectBadgeRow::Show(std::span<const engine::Picture> badges) {
  for (size_t i = 0; i < BadgeButtons.size(); ++i) {
    const bool isUsed = i < badges.size();
    BadgeButtons[i]->Host().SetActive(isUsed);
    if (isUsed) BadgeButtons[i]->BadgeSpriteRenderer->Picture = badges[i];
  }
}

}  // namespace game
