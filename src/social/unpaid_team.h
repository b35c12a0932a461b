// The price of a new team that hasn't been charged yet.
#pragma once

namespace game {

// The founder pays when the team has been created. If the response gets lost or the game ends before it
// arrives, they pay when they join their team.
struct UnpaidTeam {
  // Stores the price. Called right before the team is requested from the server.
  static void StorePrice(int price);
  // Called when it is known whether the team was created. If it was, charges the stored price. Deletes the
  // price in either case. Does nothing if no price is stored.
  static void Settle(bool isCreated);
};

}  // namespace game
