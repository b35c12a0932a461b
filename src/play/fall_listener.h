// What the picture of a piece does when it falls and lands.
#pragma once

#include "engine/component.h"

namespace game {

class FallListener : public engine::Component {
 public:
  virtual void StartFall() {}
  // It lands with that speed (world units a second, at most 30). -1: something has landed on it.
  virtual void EndFall(float crashSpeed) {}
};

}  // namespace game
