// Base class of pieces that cover another piece.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// The first fireworks rocket targets this piece, the others target the covered piece (GetSubItem).
class CoveringItem : public SpriteBasedItem {
 public:
  FireworksPriority GetFireworksPriority() override;
  FireworksPriority SelectedByFireworks() override;
  Item* GetFireworksTarget() override;

 private:
  engine::Ref<Item> _selectedItemByFireworks;
};

}  // namespace game
