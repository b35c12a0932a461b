#include "items/layered_item.h"

namespace game {

bool LayeredItem::TryExplode(bool forceSameFrame) {
  if (AlreadyHit(forceSameFrame)) return false;
  if (LayerCount <= 1) return true;
  --LayerCount;
  StartTranformationToNewLayer();
  return false;
}

void LayeredItem::ExplodeByBlasterItem() {
  RemoveAllLayers();
  SpriteBasedItem::ExplodeByBlasterItem();
}

}  // namespace game
