#include "items/hiding_item.h"

#include "board/level.h"

namespace game {

bool HidingItem::TryExplode(bool forceSameFrame) {
  _latestTriggeredMove = CurrentLevel->MovesLeft();
  return TransformingItem::TryExplode(forceSameFrame);
}

void HidingItem::ExplosionOccured(int movesLeft) {
  if (!IsTransformed() || movesLeft == _latestTriggeredMove) return;
  LayerCount = 2;
  Hide();
}

}  // namespace game
