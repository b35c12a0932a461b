#include "dialogs/booster_select_dialog.h"

#include "cash/cash_comfig_help.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_dialog_booster.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "levels/item_types.h"
#include "shell/log_manager.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

constexpr int FirstLevelWithBoosters = 7;

constexpr struct {
  InventoryItemType Type;
  ItemType Piece;
  const char* LogMessage;
} boosterPieces[] = {
    {InventoryItemType::Rocket, ItemType::Rocket, "Rocket added as prelevel item."},
    {InventoryItemType::Bomb, ItemType::Bomb, "Bomb added as prelevel item."},
    {InventoryItemType::DiscoBall, ItemType::DiscoBall, "Discoball added as prelevel item."},
};

}  // namespace

void BoosterSelectDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Boosters", Boosters);
  fields("Heading", Heading);
}

void BoosterSelectDialog::InitBoosters() {
  const bool locked = LevelHelper::Instance()->GetHighestLevelUserWon() + 1 < FirstLevelWithBoosters;
  for (size_t i = 0; i < std::min(Boosters.size(), BoosterTypes.size()); ++i)
    Boosters[i]->Init(BoosterTypes[i], locked, *this);
  InventoryHelper::Instance()->PurchaseGranted.Subscribe(*this, [this] { UpdateBoosterCounts(); });
  if (locked && Heading)
    Heading->SetText(
        engine::Format(engine::Term("Dialog_PrelevelDialog_LockedLabel"), FirstLevelWithBoosters));
}

void BoosterSelectDialog::UpdateBoosterCounts() {
  for (auto& booster : Boosters) booster->UpdateBoosterCounts();
}

std::vector<ItemType> BoosterSelectDialog::PopulateSelectedSpecialItems() const {
  std::vector<ItemType> selected;
  for (const auto& booster : Boosters) {
    if (!booster->IsSelected()) continue;
    for (const auto& kind : boosterPieces) {
      if (kind.Type != booster->Type()) continue;
      selected.push_back(kind.Piece);
      LogManager::Debug(LogTags::PreLevelDialog, kind.LogMessage);
    }
  }
  return selected;
}

bool BoosterSelectDialog::EnsureLife(const char* refillStatus) {
  if (LifeStatusHelper::Instance()->CurrentLifeData().LivesCount > 0) return true;
  if (CashComfigHelp::IsCash)
    DialogManager::Instance()->ShowDialog("OutOfLiivesInCashMapDialog");
  else
    OutOfLivesDialog::CreateAndShowOutOfLivesDialog(refillStatus);
  return false;
}

}  // namespace game
