// What takes the place of adverts: a card that says so, for as long as they show.
#pragma once

#include "engine/node.h"
#include "engine/object.h"

namespace town {

class AdvertCard {
 public:
  // Once a frame, also while game time rests.
  void Follow();

 private:
  engine::Ref<engine::Node> _card;
};

}  // namespace town
