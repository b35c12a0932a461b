#include "play/booster_manager.h"

#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/node.h"

namespace game {
namespace {

const engine::Register<BoosterManager> registered{"BoosterManager"};

// In the order of the buttons.
struct Booster {
  InventoryItemType Type;
  int UnlockLevel;
};
constexpr Booster boosters[] = {{InventoryItemType::Hammer, 10},
                                {InventoryItemType::Anvil, 17},
                                {InventoryItemType::BoxingGlove, 13},
                                {InventoryItemType::Dice, 20}};

}  // namespace

void BoosterManager::Describe(engine::Fields& fields) {
  fields("BoosterButtons", BoosterButtons);
  fields("BoosterAmounts", BoosterAmounts);
  fields("LockImages", LockImages);
}

void BoosterManager::OnStart() {
  CheckLockStates();
  UpdateBoosterCounts();
}

void BoosterManager::UpdateBoosterCounts() {
  const auto* inventory = InventoryHelper::Instance();
  for (size_t i = 0; i < BoosterAmounts.size(); ++i)
    BoosterAmounts[i]->SetText(FormatCount(inventory ? inventory->GetItemAmount(boosters[i].Type) : 0));
}

std::string BoosterManager::FormatCount(int count) { return count > 0 ? std::to_string(count) : "+"; }

void BoosterManager::CheckLockStates() {
  const auto* levels = LevelHelper::Instance();
  const int reached = levels ? levels->GetHighestLevelUserWon() + 1 : 1;
  for (size_t i = 0; i < BoosterButtons.size(); ++i) {
    const bool locked = reached < boosters[i].UnlockLevel;
    BoosterButtons[i]->SetActive(!locked);
    LockImages[i]->SetActive(locked);
  }
}

// None can be selected yet.
void BoosterManager::CellTapped(Cell& cell) {}
void BoosterManager::EnableButtons() {}
void BoosterManager::DisableButtons(bool useDisabledColorOfButton) {}
bool BoosterManager::ShouldCancellSelectedItem() { return false; }

}  // namespace game
