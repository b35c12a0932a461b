// What pieces share that cover another one.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// The first fireworks rocket is for itself, the others for the piece below (GetSubItem).
class CoveringItem : public SpriteBasedItem {
 public:
  FireworksPriority GetFireworksPriority() override;
  FireworksPriority SelectedByFireworks() override;
  Item* GetFireworksTarget() override;

 private:
  engine::Ref<Item> _selectedItemByFireworks;
};

}  // namespace game
