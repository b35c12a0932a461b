// Base class of pieces that cover another piece.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// A piece that covers or encloses another one (GetSubItem). The first fireworks rocket targets the outer
// piece, the others target the inner one.
class CoveringItem : public SpriteBasedItem {
 public:
  FireworksPriority GetFireworksPriority() override;
  FireworksPriority SelectedByFireworks() override;
  Item* GetFireworksTarget() override;

 private:
  engine::Ref<Item> _selectedItemByFireworks;
};

}  // namespace game
