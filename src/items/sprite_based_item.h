// A piece that is drawn by one picture.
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
