#include "play/move_to_special_item_animation.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "engine/node.h"
#include "items/collector_items_controller.h"
#include "items/item.h"

namespace game {

engine::Tween MoveToSpecialItemAnimation::MoveTo(Item& master, Cell& target) {
  if (!_mechanicAnimation) {
    _mechanicAnimation = FallManager::IncreaseMechanicAnimation();
    _fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  }
  const engine::Ref<Cell> from = master.CurrentCell();
  return engine::MoveToWorld(master.Host(), target.GetFrozenPosition(), MoveDuration)
      .SetEase(engine::Ease::InBack, 3.03f)
      .SetOwner(master)
      .OnComplete([&master, from] {
        const auto* collectors = CollectorItemsController::Instance();
        if (collectors && collectors->CanBeCollected(master.GetMatchType()))
          master.StartCollectToItem(from.Get(), true);
        else
          master.RemoveSelf();
      });
}

void MoveToSpecialItemAnimation::ResetMe() {
  _mechanicAnimation.Release();
  _fallBlocker.Release();
}

}  // namespace game
