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

void LevelHelper::SetLevelNo(int levelNo) {
  const int highest = GetHighestLevelUserWon();
  if (levelNo < 1 || levelNo > HighestPlayableLevel() + 1 || levelNo == highest) return;

  Transaction changes(*DatabaseManager::Instance());
  if (levelNo < highest) ResetToLevel(levelNo);
  LevelEntity reached{{}, levelNo};
  _dao.CreateEntity(reached);
  changes.Commit();
  _highestLevelUserWon.reset();
}

void LevelHelper::ResetToLevel(int levelNo) {
  DatabaseManager::Instance()->DeleteBackup();
  InventoryHelper& inventory = *InventoryHelper::Instance();
  const int stars = inventory.GetItemAmount(InventoryItemType::Stars) - _dao.RemoveLevelsFrom(levelNo);
  inventory.SetItemAmount(InventoryItemType::Stars, std::max(stars, 0), false, true);
}

void LevelHelper::MarkLevelsSynced(const std::vector<LevelEntity>& sent) {
  if (sent.empty()) return;
  Transaction changes(*DatabaseManager::Instance());
  for (const LevelEntity& level : sent) _dao.MarkSynced(level);
  _dao.RemoveSynced();
  changes.Commit();
  _highestLevelUserWon.reset();
}

void LevelHelper::Reset() {
  DatabaseManager::Instance()->DeleteBackup();  // otherwise a repair would restore the levels
  _dao.RemoveAll();
  _highestLevelUserWon.reset();
}

}  // namespace game
