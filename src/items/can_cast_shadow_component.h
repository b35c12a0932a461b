// The shadow that a piece throws on the piece below it.
#pragma once

#include "board/sorting.h"
#include "engine/component.h"

namespace engine {
class Sprite;
}

namespace game {

class Cell;

// Hangs on pieces that answer true to Item::CanCastShadow.
class CanCastShadowComponent : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the shadow right behind ShadowBehindReference.
  void CastShadow();
  void HideShadow();
  void ChangeSorting(Sorting sorting);

  // Whether the cell's piece throws a shadow on the piece right below.
  static bool CanCastShadow(const Cell& cell);
  static void CastShadowIfPossible(const Cell& cell);
  // Casts it when it falls on something, else hides it.
  static void UpdateShadow(const Cell& cell);
  // Hides the shadow that falls on this cell from the piece right above.
  static void HideShadowIfPossible(const Cell& cell);

  engine::Link<engine::Sprite> ShadowBehindReference;
  engine::Link<engine::Sprite> ShadowSpriteRenderer;
};

}  // namespace game
