// A/B tests whose variants are given out by the game server.
#pragma once

namespace game {

struct QuinteraAB {
  // Applies the variants that waited for the player to come this far.
  static void ProcessWaitingABList() {}
};

}  // namespace game
