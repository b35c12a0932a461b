// Lets a piece change places with another one.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"

namespace game {

class Item;

// Part of pieces that rise over others.
class SwapAnimation : public engine::Component {
 public:
  static constexpr float AnimationTime = 0.25f, AnimationDelay = 0.15f;

  // Both stand in each other's cells at once; their pictures follow. Nothing falls into the two cells
  // meanwhile.
  void Swap(Item& target);
  // The pictures have arrived.
  std::function<void()> OnComplete;

 private:
  std::vector<engine::Hold> _closedCells;
};

}  // namespace game
