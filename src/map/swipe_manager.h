// Slides the pages of the map under the finger.
#pragma once

#include "engine/component.h"

namespace game {

class SwipeManager : public engine::Component {
 public:
  // Whether the player can slide. Lists switch it off while they are dragged themselves.
  void EnableScroll(bool enabled) { _scrollEnabled = enabled; }

 private:
  bool _scrollEnabled = true;
};

}  // namespace game
