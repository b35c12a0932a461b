// Stores the price of a new team, and charges it once the team exists.
#pragma once

namespace game {

// Charges the founder once the server has created the team. If the response gets lost or the game ends before
// it arrives, the founder is charged when the game rejoins the team after the next login.
struct UnpaidTeam {
  // Stores the price. Call this before sending the request to create the team.
  static void StorePrice(int price);
  // Called when it is known whether the team was created. If it was, charges the stored price. Deletes the
  // price in either case. Does nothing if no price is stored.
  static void Settle(bool isCreated);
};

}  // namespace game
