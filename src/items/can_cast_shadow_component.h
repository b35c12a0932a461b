// The shadow that a piece casts on the piece below it.
#pragma once

#include "board/sorting.h"
#include "engine/component.h"

namespace engine {
class Sprite;
}

namespace game {

class Cell;

// Shows the shadow of a piece for which Item::CanCastShadow returns true.
class CanCastShadowComponent : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the shadow, drawn directly behind ShadowBehindReference.
  void CastShadow();
  void HideShadow();
  void ChangeSorting(Sorting sorting);

  // Whether the cell's piece casts a shadow on the piece directly below.
  static bool CanCastShadow(const Cell& cell);
  static void CastShadowIfPossible(const Cell& cell);
  // Shows the shadow of the cell's piece if CanCastShadow returns true for the cell, and hides it if not.
  static void UpdateShadow(const Cell& cell);
  // Hides the shadow of the piece directly above this cell.
  static void HideShadowIfPossible(const Cell& cell);

  engine::Link<engine::Sprite> ShadowBehindReference;
  engine::Link<engine::Sprite> ShadowSpriteRenderer;
};

}  // namespace game
