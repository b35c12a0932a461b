// What a new team costs, until it is there.
#pragma once

namespace game {

// The founder pays once the team is there. The answer that tells so can get lost, or the game may end before
// it comes: then he pays when he comes into his team.
struct UnpaidTeam {
  // The teams server is about to be asked for it, at that price.
  static void Expect(int price);
  // Now it is clear whether it is there. Without one that is expected, this does nothing.
  static void Settle(bool isThere);
};

}  // namespace game
