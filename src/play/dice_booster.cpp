// The dice that shuffle the board.
#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/shuffle_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "engine/tween.h"
#include "items/item.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "shell/camera_helper.h"

namespace game {
namespace {

class DiceUse : public BoosterUse {
  bool Accepts(const Item& item) const override { return item.CanShuffle(); }
  bool HitsItems() const override { return false; }
  engine::Routine Use(Target cell) override;
};

const RegisterBoosterUse<DiceUse> registered{InventoryItemType::Dice};

constexpr float DiceSeconds = 1.2f;     // for which the dice are visible
constexpr float BlockedSeconds = 0.9f;  // until the player can make the next move
// In their clip, the dice come from at least RollDistance to the left of the board's middle, and roll for
// RollSeconds.
constexpr float RollDistance = 6, RollSeconds = 0.5f;

// Shuffles the board. If that isn't possible, no dice are spent.
engine::Routine DiceUse::Use(Target cell) {
  const bool ownsDice = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Dice) > 0;
  if (!ownsDice || !ShuffleManager::TryShuffle(*cell->CurrentGrid)) {
    _manager->SwitchToGamePlay();
    co_return;
  }
  if (!SpendOrCancel()) co_return;
  const engine::Hold fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  const engine::Ref<engine::Node> dice = ToolNode("Dice");
  // In a wide window, the clip alone would let them appear on the screen.
  dice->SetPosition({std::min(CameraHelper->Left.x + RollDistance, 0.0f), 0, 0});
  engine::MoveToX(*dice, 0, RollSeconds).SetEase(engine::Ease::OutQuad);
  dice->SetActive(true);
  engine::CallLater(*dice, DiceSeconds, [dice] { dice->SetActive(false); });
  co_await engine::Seconds(BlockedSeconds);
  _manager->SwitchToGamePlay();
}

}  // namespace
}  // namespace game
