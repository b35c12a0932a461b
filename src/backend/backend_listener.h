// What the game server has to learn at once.
#pragma once

#include "engine/object.h"

namespace game {

// Hears of it from the player's data and sends the command. Owned by the run of the game.
class BackendListener : public engine::Object {
 public:
  BackendListener();
};

}  // namespace game
