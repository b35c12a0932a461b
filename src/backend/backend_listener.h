// Reports changes in the player's data to the game server immediately.
#pragma once

#include "engine/object.h"

namespace game {

// Subscribes to changes to the player's data and to the cloud backup, and sends the matching commands.
// Created once per run of the game.
class BackendListener : public engine::Object {
 public:
  BackendListener();
};

}  // namespace game
