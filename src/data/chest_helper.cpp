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
  std::vector<InventoryItemType> prelevel = GetBoosters(BoosterKind::ChestSlot::First);
  std::vector<InventoryItemType> inGame = GetBoosters(BoosterKind::ChestSlot::Second);
  Rewards rewards{{Coins, PickAmount({10, 15, 20, 25, 30})}, {TakeRandom(prelevel), 1}};
  if (!inGame.empty()) rewards.push_back({TakeRandom(inGame), 1});
  return rewards;
}

Rewards ChestHelper::GetStarChestRewards() const {
  std::vector<InventoryItemType> prelevel = GetBoosters(BoosterKind::ChestSlot::First);
  std::vector<InventoryItemType> inGame = GetBoosters(BoosterKind::ChestSlot::Second);
  const int missingLives = LifeStatusHelper::Instance()->MaximumLifes() -
                           LifeStatusHelper::Instance()->CurrentLifeData().LivesCount;
  const bool givesLives = missingLives > 1 && !LifeStatusHelper::Instance()->IsManagedByRewardServer();

  Rewards rewards{{Coins, PickAmount({10, 15, 20})}};
  if (!givesLives) rewards.push_back({TakeRandom(prelevel), 1});
  rewards.push_back({TakeRandom(inGame.empty() ? prelevel : inGame), 1});
  if (givesLives) rewards.push_back({Life, missingLives});
  return rewards;
}

Rewards ChestHelper::GetTeamChestRewards() const {
  std::vector<InventoryItemType> prelevel = GetBoosters(BoosterKind::ChestSlot::First);
  std::vector<InventoryItemType> inGame = GetBoosters(BoosterKind::ChestSlot::Second);
  Rewards rewards{{Coins, PickAmount({200, 210, 220, 230, 240, 250})}};
  const int inGameAmount = PickAmount({4, 5});
  rewards.push_back({TakeRandom(prelevel), 8 - inGameAmount});
  if (!inGame.empty()) rewards.push_back({TakeRandom(inGame), inGameAmount});
  return rewards;
}

void ChestHelper::Reset() {
  StarCollectCount = 0;
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyTavoChest);
}

}  // namespace game
