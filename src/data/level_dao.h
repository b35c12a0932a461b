// Stored results of levels.
#pragma once

#include "data/generic_dao.h"

namespace game {

// The stored result of a level. `Synced` is 1 if the server has received this result.
struct LevelEntity : Entity {
  int LevelNo = 0;
  int Score = 0;
  int Stars = 0;
  int Synced = 0;
};

// The table "Levels", with one row per level. Used only by LevelHelper.
class LevelDao : public GenericDao<LevelEntity> {
 public:
  LevelDao();

  // Returns the stored result of a level. If there is none, returns a new result with no score or stars.
  LevelEntity GetLevelEntity(int levelNo) const;
  // Returns the highest level with a stored result, or 0.
  int GetHighestLevelUserWon() const;
  // Returns the highest level with a stored result that the server has received, or 0.
  int GetHighestSyncedLevel() const {
    return FindFirst("where synced = 1 order by levelNo desc limit 1").value_or(LevelEntity()).LevelNo;
  }
  // Find results that the server hasn't received yet.
  bool AreThereUnSyncedLevelsCount() const { return FindFirst("where synced = 0 limit 1").has_value(); }
  std::vector<LevelEntity> GetUnSyncedLevels() const { return Find("where synced = 0"); }
  // Marks this result as known to the server, unless a better one has been stored since.
  void MarkSynced(const LevelEntity& sent);
  void MarkAllUnsynced();
  // Deletes the results of this level and all later ones, and returns the sum of their stars.
  int RemoveLevelsFrom(int levelNo);
  // Deletes up to 300 results that the server already has, but keeps the result of the highest level.
  void RemoveSynced();
};

}  // namespace game
