#include "data/level_helper.h"

#include <algorithm>

#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/transaction.h"
#include "levels/level_record.h"

namespace game {

// Queries the table now, so that errors show when the game starts, not later.
LevelHelper::LevelHelper() : _highestLevelUserWon(_dao.GetHighestLevelUserWon()) {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { _highestLevelUserWon.reset(); });
}

int LevelHelper::GetHighestLevelUserWon() const {
  if (!_highestLevelUserWon) _highestLevelUserWon = _dao.GetHighestLevelUserWon();
  return *_highestLevelUserWon;
}

void LevelHelper::SaveOrUpdateLevel(int levelNo, int score, int stars) {
  LevelEntity level = GetLevelEntity(levelNo);
  if (level.Id && level.Score >= score && level.Stars >= stars) return;
  level.Score = std::max(level.Score, score);
  level.Stars = std::max(level.Stars, stars);
  level.Synced = 0;
  _dao.CreateOrUpdate(level);
  _highestLevelUserWon.reset();
}

void LevelHelper::SetLevelNo(int highestWon) {
  const int previousHighest = GetHighestLevelUserWon();
  if (highestWon < 1 || highestWon > HighestPlayableLevel() + 1 || highestWon == previousHighest) return;

  Transaction changes(*DatabaseManager::Instance());
  if (highestWon < previousHighest) RemoveResultsFrom(highestWon);
  LevelEntity result{{}, highestWon};
  _dao.CreateEntity(result);
  changes.Commit();
  _highestLevelUserWon.reset();
}

// Deletes the results of this level and all later ones, and takes back their stars.
void LevelHelper::RemoveResultsFrom(int levelNo) {
  DatabaseManager::Instance()->DeleteBackup();  // otherwise a repair would restore the results
  InventoryHelper& inventory = *InventoryHelper::Instance();
  const int stars = inventory.GetItemAmount(InventoryItemType::Stars) - _dao.RemoveLevelsFrom(levelNo);
  inventory.SetItemAmount(InventoryItemType::Stars, std::max(stars, 0), false, true);
}

void LevelHelper::MarkLevelsSynced(const std::vector<LevelEntity>& sent) {
  if (sent.empty()) return;
  Transaction changes(*DatabaseManager::Instance());
  for (const LevelEntity& level : sent) _dao.MarkSynced(level);
  _dao.RemoveSynced();  // keeps the highest level
  changes.Commit();
  _highestLevelUserWon.reset();
}

void LevelHelper::Reset() {
  DatabaseManager::Instance()->DeleteBackup();  // otherwise a repair would restore the levels
  _dao.RemoveAll();
  _highestLevelUserWon.reset();
}

}  // namespace game
