// Animates two pieces that swap their cells.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/tween.h"

namespace game {

class Cell;
class Item;

// Swaps a piece with another one. Attached to pieces that move upwards by themselves, such as ufos.
class SwapAnimation : public engine::Component {
 public:
  static constexpr float AnimationTime = 0.25f, AnimationDelay = 0.15f;

  void OnFrame() override;

  // Swaps the cells of this piece and `target` immediately, then moves the picture of each piece to its new
  // cell. Nothing falls into the two cells until the pictures have arrived.
  void Swap(Item& target);
  // Whether the pictures are still moving.
  bool Running() const { return !_holds.empty(); }

 private:
  struct Move {
    engine::Ref<Item> Piece;
    engine::Tween MoveTween;
  };
  Move MoveToCell(Item& item, Cell& cell) const;

  std::vector<Move> _moves;
  std::vector<engine::Hold> _holds;
};

}  // namespace game
