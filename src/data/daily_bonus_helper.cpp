#include "data/daily_bonus_helper.h"

#include <algorithm>
#include <string>

#include "data/booster_catalogue.h"
#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inbox_dao.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_sync_properties_dao.h"
#include "data/transaction.h"
#include "engine/random.h"
#include "shell/date_time_extensions.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr size_t CardCount = 9;

std::string ClaimKey() { return UserKey(KeyDailyBonus); }

void StoreClaim(bool synced) {
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(
      ClaimKey(), std::to_string(DateTimeExtensions::NowInTotalSeconds()), synced);
}

}  // namespace

bool DailyBonusHelper::IsDailyBonusAvailable() const {
  return _isDailyBonusAvailable && LevelHelper::Instance()->GetHighestLevelUserWon() >= MinLevel &&
         !IsDailyBonusWaitingForClaim();
}

bool DailyBonusHelper::IsDailyBonusWaitingForClaim() const {
  return !SimpleSyncPropertiesDAO::Instance()->IsKeySynced(ClaimKey());
}

void DailyBonusHelper::InformDailyBonusAvailability(bool available) {
  const bool isClaimPending = IsDailyBonusWaitingForClaim();
  LogManager::Debug(LogTags::DailyBonus,
                    "Daily Bonus availability: {0}, Waiting for old Daily Bonus to claim: {1}", available,
                    isClaimPending);
  // Until the claim is confirmed, the server still offers the bonus that the player has already picked.
  if (!isClaimPending) _isDailyBonusAvailable = available;
  AvailabilityChanged();
}

// Deals new random cards on each call.
const Rewards& DailyBonusHelper::GetDailyBonusRewards() {
  engine::Random& random = engine::Random::Gameplay();
  const auto boosters = BoosterKinds();
  Reward secondCard{InventoryItemType::Life, 5};
  // The game can't give away lives that the reward server manages, so a booster takes their place.
  if (LifeStatusHelper::Instance()->IsManagedByRewardServer())
    secondCard = {boosters[size_t(random.Range(0, int(boosters.size())))].Type, 1};
  _cards = {{InventoryItemType::Coins, 50}, secondCard};
  for (const BoosterKind& booster : boosters) _cards.push_back({booster.Type, 1});
  // If there are too many boosters, removes random ones. The first two cards always stay.
  while (_cards.size() > CardCount) _cards.erase(_cards.begin() + random.Range(2, int(_cards.size())));
  random.Shuffle(_cards);
  return _cards;
}

Reward DailyBonusHelper::PickDailyBonusReward(int index) const {
  const Reward picked = _cards.at(size_t(index));
  LogManager::Debug(LogTags::DailyBonus, "Daily Bonus Reward: {0}", Name(picked.Type));
  return picked;
}

void DailyBonusHelper::WaitForClaim() { StoreClaim(false); }

// Called when a card has been picked, even before the player taps the button.
HeldCoins DailyBonusHelper::ClaimDailyBonusClicked(InventoryItemType kind, int amount) {
  HeldCoins coins;
  if (kind == InventoryItemType::Life)
    AddLivesToInbox(amount);
  else
    coins = Gifts::Claim({{kind, amount}});
  AvailabilityChanged();
  ClaimRequested();
  return coins;
}

// Adds one entry per life, so that each can be taken separately. The message contains the current time, to
// distinguish these lives from those of other days.
void DailyBonusHelper::AddLivesToInbox(int count) {
  InboxDAO& inbox = *InboxDAO::Instance();
  const std::string message = std::to_string(DateTimeExtensions::NowInTotalSeconds());
  Transaction changes(*DatabaseManager::Instance());
  for (int i = 0; i < count; ++i) inbox.AddEntry("Daily Bonus", message, i, InboxDAO::DAILY_BONUS_LIVES_TYPE);
  changes.Commit();
  LogManager::Debug(
      LogTags::FillInboxAction, "Adding life from daily bonus. Current counts are: Daily:{0} Social:{1}",
      inbox.GetCountByType(InboxDAO::DAILY_BONUS_LIVES_TYPE), inbox.GetCountByType(InboxDAO::ASK_LIVES_TYPE));
}

int64_t DailyBonusHelper::GetClaimDuration() const {
  const auto pickedAt =
      NumberOrZero<int64_t>(SimpleSyncPropertiesDAO::Instance()->FindValueByKey(ClaimKey()));
  // If the clock was set back, the card seems to have been picked in the future. A negative duration would
  // make the server withhold the next bonus for longer.
  const int64_t duration = std::max<int64_t>(0, DateTimeExtensions::NowInTotalSeconds() - pickedAt);
  LogManager::Debug(LogTags::DailyBonus, "Claim request sent, Claim Time: {0}, Duration: {1}", pickedAt,
                    duration);
  return duration;
}

void DailyBonusHelper::ClaimDailyBonus(bool available) {
  StoreClaim(true);
  InformDailyBonusAvailability(available);
}

}  // namespace game
