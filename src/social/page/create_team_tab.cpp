#include "social/page/create_team_tab.h"

#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "shell/log_manager.h"
#include "social/badges.h"
#include "social/dialogs/social_select_badge_dialog.h"
#include "social/name_input.h"
#include "social/page/create_team_sliders.h"
#include "social/page/description_input.h"
#include "social/social_helper.h"
#include "store/bundle_shop_dialog.h"
#include "store/buy_coins_dialog.h"
#include "store/sales_data.h"
#include "ui/dialog_manager.h"
#include "ui/event_based_sprite_button.h"
#include "ui/time_to_read.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<CreateTeamTab> registered{"CreateTeamTab"};
constexpr engine::Vec3 WarningPosition{0, -1.12f, 0};
}  // namespace

void CreateTeamTab::Describe(engine::Fields& fields) {
  fields("BadgeIcon", BadgeIcon);
  fields("TeamNameInput", TeamNameInput);
  fields("DescriptionInput", DescriptionInput);
  fields("LevelSlider", LevelSlider);
  fields("TypeSlider", TypeSlider);
  fields("Buttons", Buttons);
  fields("CoinsText", CoinsText);
  fields("CoinsTextPasive", CoinsTextPasive);
  fields.Action("BrowseBadge", [this] { BrowseBadge(); });
  fields.Action("CreateTeam", [this] { CreateTeam(); });
  fields.Action("CreateTeamDisabled", [this] { CreateTeamDisabled(); });
}

// Updates the price, which can change while the form is open. Returns true if the player hasn't seen the new
// price yet.
bool CreateTeamTab::UpdatePrice() {
  const std::string price = std::to_string(SalesData::TeamCreate->CostInCoins);
  const bool isNew = CoinsText->Text() != price;
  for (const auto& text : {CoinsText, CoinsTextPasive}) text->SetText(price);
  if (isNew) CoinsText->Host().GetInParents<TimeToRead>()->Restart();
  return isNew;
}

void CreateTeamTab::Activate() {
  TabPage::Activate();
  UpdatePrice();
  BadgeIcon->Picture = Badges::Instance()->GetRandomBadge();
  ClearContent();
}

void CreateTeamTab::ClearContent() {
  TeamNameInput->Clear();
  DescriptionInput->SetText("");
  LevelSlider->Force(0);
  TypeSlider->Force(false);
}

void CreateTeamTab::EnableFields(bool enabled) {
  TeamNameInput->EnableInput(enabled);
  DescriptionInput->EnableInput(enabled);
  for (const auto& button : Buttons) button->CanBeClicked = enabled;
}

void CreateTeamTab::BrowseBadge() {
  auto* dialog = DialogManager::Instance()->ShowDialog<SocialSelectBadgeDialog>("SocialSelectBadgeDialog");
  if (!dialog) return;
  dialog->OnBadgeSelected = [this](const std::string& name) {
    LogManager::Debug(LogTags::CreateTeam, "Selected badge is: {0}", name);
    BadgeIcon->Picture = Badges::PictureOf(name);
    // The button with the price was behind the badges. A second tap on the badge must not press it.
    CoinsText->Host().GetInParents<TimeToRead>()->Restart();
  };
}

void CreateTeamTab::CreateTeam() {
  const bool isPriceNew = UpdatePrice();
  if (isPriceNew) return;  // the player has to see it first
  const int coins = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins);
  const int missing = SalesData::TeamCreate->CostInCoins - coins;
  if (missing > 0) return BundleShopDialog::OpenFor(missing, BuyCoinsDialog::TEAM_CREATE);
  if (!TeamNameInput->Validate() || !DescriptionInput->Validate()) return;
  SocialHelper::Instance()->RequestCreateTeam(TeamNameInput->Name(), DescriptionInput->Text(),
                                              BadgeIcon->Picture.Name(), LevelSlider->Level(),
                                              TypeSlider->IsClosed());
}

void CreateTeamTab::CreateTeamDisabled() {
  if (!TeamNameInput->IsLongEnough()) ToastManager::ShowTerm("CreateTeamError", WarningPosition);
}

}  // namespace game
