// Plants and cracks on a piece of a wall.
#pragma once

#include <vector>

#include "board/sorting.h"
#include "engine/component.h"

namespace game {

// All parts are hidden in the template.
class WallEffect : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows each part at random, with this probability in tenths.
  void ShowOverlays(int chanceInTen);
  void UpdateSorting(Sorting sorting);

  engine::Link<engine::Node> SideOverlay;
  std::vector<engine::Link<engine::Node>> Overlays;
};

}  // namespace game
