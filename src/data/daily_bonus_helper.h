// The daily bonus: the player picks one of nine cards.
#pragma once

#include <cstdint>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// Manages the daily bonus, which the server offers. After the player has picked a card, there is no new bonus
// until the server has confirmed the pick.
class DailyBonusHelper : public engine::RunService<DailyBonusHelper> {
 public:
  // The bonus is available once this level has been won.
  static constexpr int MinLevel = 25;

  // Whether a card can be picked now.
  bool IsDailyBonusAvailable() const;
  // Whether the server still has to confirm that the player has picked a card.
  bool IsDailyBonusWaitingForClaim() const;
  // Called when the server has reported whether there is a bonus.
  void InformDailyBonusAvailability(bool available);

  // Shuffles and returns the cards. In cash mode, extra lives have no effect, so their card contains a
  // booster instead.
  const Rewards& GetDailyBonusRewards();
  // Returns the card at this index of the list that GetDailyBonusRewards has returned.
  Reward PickDailyBonusReward(int index) const;
  // Records that a card has just been picked.
  void WaitForClaim();
  // Gives the reward to the player, and asks the server for confirmation. Returns the coins that still have
  // to fly to the coin counter (see Gifts::Claim).
  HeldCoins ClaimDailyBonusClicked(InventoryItemType kind, int amount);
  // Seconds since the card was picked.
  int64_t GetClaimDuration() const;
  // Called when the server has confirmed or rejected the pick. `available`: whether the server offers another
  // bonus.
  void ClaimDailyBonus(bool available);

  // Called when the account changes. There is no bonus until the server offers one again.
  void Reset() { _isDailyBonusAvailable = false; }

  // Raised when the map has to update its display of the bonus.
  engine::Signal<> AvailabilityChanged;
  // Raised when the game has to ask the server to confirm the pick.
  engine::Signal<> ClaimRequested;

 private:
  void AddLivesToInbox(int count);

  bool _isDailyBonusAvailable = false;
  Rewards _cards;
};

}  // namespace game
