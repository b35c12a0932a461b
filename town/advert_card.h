// Card that is shown during simulated adverts.
#pragma once

#include "engine/node.h"
#include "engine/object.h"

namespace town {

class AdvertCard {
 public:
  // Shows or removes the card. Called once per frame, even while game time is paused.
  void Update();

 private:
  engine::Ref<engine::Node> _card;
};

}  // namespace town
