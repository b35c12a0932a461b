// One of nine cards a day.
#pragma once

#include <cstdint>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The server offers the bonus. A card that was picked waits until the server has confirmed it; until then
// there is no other bonus.
class DailyBonusHelper : public engine::RunService<DailyBonusHelper> {
 public:
  // The highest level won from which there is a bonus.
  static constexpr int MinLevel = 25;

  // Whether a card can be picked now.
  bool IsDailyBonusAvailable() const;
  // Whether a card was picked that the server has not confirmed.
  bool IsDailyBonusWaitingForClaim() const;
  // The server offers a bonus, or none.
  void InformDailyBonusAvailability(bool available);

  // Lays out the cards in a new order. In cash mode a second booster takes the place of the lives, which
  // could never be taken.
  const Rewards& GetDailyBonusRewards();
  // The card at that place of the last order, from 0.
  Reward PickDailyBonusReward(int index) const;
  // A card was picked just now.
  void WaitForClaim();
  // Gives the player what is on the card, and asks the server to confirm it. Coins are to fly (Gifts::Claim).
  HeldCoins ClaimDailyBonusClicked(InventoryItemType kind, int amount);
  // How many seconds ago the card was picked.
  int64_t GetClaimDuration() const;
  // The server has confirmed or refused it, and offers the next bonus or not.
  void ClaimDailyBonus(bool available);

  // Withdraws the offer, when the account changes.
  void Reset() { _isDailyBonusAvailable = false; }

  // The map has to show the bonus anew.
  engine::Signal<> DisplayChanged;
  // The server has to be asked for its confirmation.
  engine::Signal<> ClaimRequested;

 private:
  void AddLivesToInbox(int count);

  bool _isDailyBonusAvailable = false;
  Rewards _cards;
};

}  // namespace game
