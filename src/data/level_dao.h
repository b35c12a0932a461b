// The stored results of levels.
#pragma once

#include "data/generic_dao.h"

namespace game {

// The best result of one level. Synced is 1 when the server has it.
struct LevelEntity : Entity {
  int LevelNo = 0;
  int Score = 0;
  int Stars = 0;
  int Synced = 0;
};

// The table "Levels". Only LevelHelper uses it, and keeps one row for each level.
class LevelDao : public GenericDao<LevelEntity> {
 public:
  LevelDao();

  // The stored result, or an unsaved one with no score and no stars.
  LevelEntity GetLevelEntity(int levelNo) const;
  // The highest level that has a row, or 0.
  int GetHighestLevelUserWon() const;
  // The highest one that the server has, or 0.
  int GetHighestSyncedLevel() const {
    return FindFirst("where synced = 1 order by levelNo desc limit 1").value_or(LevelEntity()).LevelNo;
  }
  // Those that the server doesn't have, if any.
  bool AreThereUnSyncedLevelsCount() const { return FindFirst("where synced = 0 limit 1").has_value(); }
  std::vector<LevelEntity> GetUnSyncedLevels() const { return Find("where synced = 0"); }
  // Notes that the server has this result, unless a better one came meanwhile.
  void MarkSynced(const LevelEntity& sent);
  // The server has none of them.
  void MarkAllUnsynced();
  // Deletes the results from that level on and gives their stars.
  int RemoveFrom(int levelNo);
  // Deletes up to 300 results that the server has, but never the highest level.
  void RemoveSynced();
};

}  // namespace game
