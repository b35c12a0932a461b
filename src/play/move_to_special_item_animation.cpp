#include "play/move_to_special_item_animation.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "engine/node.h"
#include "items/collector_items_controller.h"
#include "items/item.h"

namespace game {

engine::Tween MoveToSpecialItemAnimation::MoveTo(Item& item, Cell& target) {
  if (!_tapBlocker) {
    _tapBlocker = FallManager::IncreaseMechanicAnimation();
    _fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  }
  const engine::Ref<Cell> from = item.CurrentCell();
  return engine::MoveToWorld(item.Host(), target.GetFrozenPosition(), MoveDuration)
      .SetEase(engine::Ease::InBack, 3.03f)
      .SetOwner(item)
      .OnComplete([&item, from] {
        const auto* collectors = CollectorItemsController::Instance();
        if (collectors && collectors->CanBeCollected(item.GetMatchType()))
          item.StartCollectToItem(from.Get(), true);
        else
          item.RemoveSelf();
      });
}

void MoveToSpecialItemAnimation::ResetMe() {
  _tapBlocker.Release();
  _fallBlocker.Release();
}

}  // namespace game
