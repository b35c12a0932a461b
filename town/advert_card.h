// Card that is shown during simulated adverts.
#pragma once

#include "engine/node.h"
#include "engine/object.h"

namespace town {

class AdvertCard {
 public:
  // Shows the card when an advert starts, and removes it when the advert ends. Called once per frame, even
  // while game time is paused.
  void Update();

 private:
  engine::Ref<engine::Node> _card;
};

}  // namespace town
