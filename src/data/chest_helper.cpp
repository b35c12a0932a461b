#include "data/chest_helper.h"

#include "data/booster_catalogue.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "engine/random.h"
#include "shell/constants.h"
#include "wire/chest_messages.h"

namespace game {
namespace {

using enum InventoryItemType;

// Removes a random element from a list and returns it.
template <class T>
T TakeRandom(std::vector<T>& from) {
  const auto drawn = from.begin() + engine::Random::Gameplay().Range(0, int(from.size()));
  const T element = *drawn;
  from.erase(drawn);
  return element;
}
int PickAmount(std::vector<int> from) { return TakeRandom(from); }

int HighestLevelWon() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }

// Returns the boosters that a chest can contain now. Boosters used during levels are only included from their
// unlock level on.
std::vector<InventoryItemType> GetBoosters(BoosterKind::ChestSlot slot) {
  std::vector<InventoryItemType> boosters;
  for (const BoosterKind& booster : BoosterKinds())
    if (booster.Slot == slot && (booster.IsPiece() || HighestLevelWon() + 1 >= booster.UnlockLevel))
      boosters.push_back(booster.Type);
  return boosters;
}

// Never empty, because it always contains the boosters that are pieces.
std::vector<InventoryItemType> GetPrelevelBoosters() { return GetBoosters(BoosterKind::ChestSlot::First); }
// Empty until the player unlocks the first of these boosters.
std::vector<InventoryItemType> GetInGameBoosters() { return GetBoosters(BoosterKind::ChestSlot::Second); }

}  // namespace

ChestHelper::ChestHelper() {
  for (StoredKey retired : RetiredStarChestKeys) SimpleDbPropertyDao::Instance()->DeleteByKey(retired);
}

bool ChestHelper::StarChestAvailable() const { return HighestLevelWon() > 1; }

int ChestHelper::GetCurrentTavoChestLevel() {
  return NumberOrZero(SimpleSyncPropertiesDAO::Instance()->FindValueByKey(KeyTavoChest, "0", false));
}

int ChestHelper::GetNextTavoChestLevel() {
  constexpr int interval = Constants::TavoChestInterval;
  return GetCurrentTavoChestLevel() / interval * interval + interval;
}

bool ChestHelper::UserHasTavoChest() { return HighestLevelWon() + 1 >= GetNextTavoChestLevel(); }

void ChestHelper::UpdateLevelTavoChestId() {
  SimpleSyncPropertiesDAO::Instance()->StoreAndSend(KeyTavoChest, std::to_string(HighestLevelWon() + 1));
}

bool ChestHelper::IsTavoChestSynced() const {
  return SimpleSyncPropertiesDAO::Instance()->IsKeySynced(KeyTavoChest);
}

void ChestHelper::SyncChestsFromBackend(const std::optional<wire::ChestMetaData>& chests) {
  const int opened = GetCurrentTavoChestLevel(), level = chests ? chests->tavoChest : opened;
  if (level < opened && !IsTavoChestSynced()) return;
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyTavoChest, std::to_string(level), true);
}

Rewards ChestHelper::GetTavoChestRewards() const {
  std::vector<InventoryItemType> prelevelBoosters = GetPrelevelBoosters();
  std::vector<InventoryItemType> inGameBoosters = GetInGameBoosters();
  Rewards rewards{{Coins, PickAmount({10, 15, 20, 25, 30})}, {TakeRandom(prelevelBoosters), 1}};
  if (!inGameBoosters.empty()) rewards.push_back({TakeRandom(inGameBoosters), 1});
  return rewards;
}

Rewards ChestHelper::GetStarChestRewards() const {
  std::vector<InventoryItemType> prelevelBoosters = GetPrelevelBoosters();
  std::vector<InventoryItemType> inGameBoosters = GetInGameBoosters();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int missingLives = lives.MaximumLifes() - lives.CurrentLifeData().LivesCount;
  // The refill replaces a booster, so it has to be worth more than a single life.
  const bool refillsLives = missingLives > 1 && !lives.IsManagedByRewardServer();

  Rewards rewards{{Coins, PickAmount({10, 15, 20})}};
  if (!refillsLives) rewards.push_back({TakeRandom(prelevelBoosters), 1});
  rewards.push_back({TakeRandom(inGameBoosters.empty() ? prelevelBoosters : inGameBoosters), 1});
  if (refillsLives) rewards.push_back({Life, missingLives});
  return rewards;
}

Rewards ChestHelper::GetTeamChestRewards() const {
  constexpr int boosterCount = 8;  // of both types together
  std::vector<InventoryItemType> prelevelBoosters = GetPrelevelBoosters();
  std::vector<InventoryItemType> inGameBoosters = GetInGameBoosters();
  Rewards rewards{{Coins, PickAmount({200, 210, 220, 230, 240, 250})}};
  const int inGameCount = PickAmount({4, 5});
  rewards.push_back({TakeRandom(prelevelBoosters), boosterCount - inGameCount});
  // Beginners haven't unlocked any in-game boosters.
  if (!inGameBoosters.empty()) rewards.push_back({TakeRandom(inGameBoosters), inGameCount});
  return rewards;
}

void ChestHelper::Reset() {
  StarCollectCount = 0;
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyTavoChest);
}

}  // namespace game
