// The five pages of the map, side by side.
#pragma once

#include "engine/component.h"

namespace game {

class ContainerManager : public engine::Component {
 public:
  // Slides to a page: -2 is the shop, -1 the lives, 0 the map, 1 the team, 2 the leaderboard.
  void SlideToPosition(int position) {}
};

}  // namespace game
