// Base class of components that animate the picture of a piece when the piece falls and lands.
#pragma once

#include "engine/component.h"

namespace game {

class FallListener : public engine::Component {
 public:
  virtual void StartFall() {}
  // Called when the piece lands. `crashSpeed`: landing speed in world units per second, at most 30. Some
  // pieces also call this with -1 when another piece lands on them.
  virtual void EndFall(float crashSpeed) {}
};

}  // namespace game
