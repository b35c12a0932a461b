// Lets a piece change places with another one.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/tween.h"

namespace game {

class Cell;
class Item;

// Part of pieces that rise over others.
class SwapAnimation : public engine::Component {
 public:
  static constexpr float AnimationTime = 0.25f, AnimationDelay = 0.15f;

  void OnFrame() override;

  // Both stand in each other's cells at once; their pictures follow. Nothing falls into the two cells
  // meanwhile.
  void Swap(Item& target);
  // The pictures are still on their way.
  bool Running() const { return !_holds.empty(); }

 private:
  struct Move {
    engine::Ref<Item> Piece;
    engine::Tween Way;
  };
  Move MoveInto(Item& item, Cell& cell) const;

  std::vector<Move> _moves;
  std::vector<engine::Hold> _holds;
};

}  // namespace game
