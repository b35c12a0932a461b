// Base class of pieces with one main picture.
#pragma once

#include "items/item.h"

namespace engine {
class Sprite;
}

namespace game {

class SpriteBasedItem : public Item {
 public:
  void Describe(engine::Fields& fields) override;
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override;

  engine::Link<engine::Sprite> CurrentSpriteRenderer;
};

}  // namespace game
