#include "items/covering_item.h"

namespace game {

FireworksPriority CoveringItem::GetFireworksPriority() {
  if (IncomingFireworksRocketCount() == 0) return FireworksPriority::P0;
  Item* covered = GetSubItem();
  return covered ? covered->GetFireworksPriority() : FireworksPriority::NA;
}

FireworksPriority CoveringItem::SelectedByFireworks() {
  Item* covered = IncomingFireworksRocketCount() > 0 ? GetSubItem() : nullptr;
  _selectedItemByFireworks = covered ? covered : this;
  return covered ? covered->SelectedByFireworks() : SpriteBasedItem::SelectedByFireworks();
}

// Returns the target of the latest rocket: this cover, or the target that the covered piece chooses.
Item* CoveringItem::GetFireworksTarget() {
  Item* selected = _selectedItemByFireworks.Get();
  return selected && selected != this ? selected->GetFireworksTarget() : this;
}

}  // namespace game
