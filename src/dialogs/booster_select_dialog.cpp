#include "dialogs/booster_select_dialog.h"

#include "cash/cash_comfig_help.h"
#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_dialog_booster.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/log_manager.h"
#include "ui/dialog_manager.h"

namespace game {

void BoosterSelectDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Boosters", Boosters);
  fields("Heading", Heading);
}

int BoosterSelectDialog::UnlockLevel() { return FindBooster(BoosterTypes.front())->UnlockLevel; }

void BoosterSelectDialog::InitBoosters() {
  const bool locked = LevelHelper::Instance()->GetHighestLevelUserWon() + 1 < UnlockLevel();
  for (size_t i = 0; i < std::min(Boosters.size(), BoosterTypes.size()); ++i)
    Boosters[i]->Init(BoosterTypes[i], locked, *this);
  InventoryHelper::Instance()->PurchaseGranted.Subscribe(*this, [this] { UpdateBoosterCounts(); });
  if (locked && Heading)
    Heading->SetText(engine::Format(engine::Term("Dialog_PrelevelDialog_LockedLabel"), UnlockLevel()));
}

void BoosterSelectDialog::UpdateBoosterCounts() {
  for (auto& booster : Boosters) booster->UpdateBoosterCounts();
}

std::vector<ItemType> BoosterSelectDialog::PopulateSelectedSpecialItems() const {
  std::vector<ItemType> selected;
  for (const auto& booster : Boosters) {
    if (!booster->IsSelected()) continue;
    const BoosterKind& kind = *FindBooster(booster->Type());
    selected.push_back(kind.Piece);
    LogManager::Debug(LogTags::PreLevelDialog, "{0} added as prelevel item.", kind.PriceName);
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
