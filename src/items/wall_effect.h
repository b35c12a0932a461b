// Random decorations on a piece of a wall: flowers, moss and cracks.
#pragma once

#include <vector>

#include "board/sorting.h"
#include "engine/component.h"

namespace game {

// Decorations on a piece of a wall. All of them are hidden in the template.
class WallEffect : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows each decoration with a probability of `chanceInTen` in ten.
  void ShowOverlays(int chanceInTen);
  void UpdateSorting(Sorting sorting);

  engine::Link<engine::Node> SideOverlay;
  std::vector<engine::Link<engine::Node>> Overlays;
};

}  // namespace game
