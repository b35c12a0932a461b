// Base class of components that animate the picture of a piece when the piece falls and lands.
#pragma once

#include "engine/component.h"

namespace game {

class FallListener : public engine::Component {
 public:
  virtual void StartFall() {}
  // Called when the piece lands. `crashSpeed`: in world units per second, at most 30; -1 if something has
  // landed on the piece.
  virtual void EndFall(float crashSpeed) {}
};

}  // namespace game
