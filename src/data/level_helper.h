// The player's progress and the results of the levels.
#pragma once

#include <optional>
#include <vector>

#include "data/level_dao.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// Stores the results of won levels. The current level, which is played next, is the highest level won plus
// one.
class LevelHelper : public engine::Object, public engine::RunService<LevelHelper> {
 public:
  LevelHelper();

  // Returns the highest level won, or 0 before the first win. The result is cached until it changes.
  int GetHighestLevelUserWon() const;
  // Returns the stored result of a level. If there is none, the result has no id.
  LevelEntity GetLevelEntity(int levelNo) const { return _dao.GetLevelEntity(levelNo); }
  // Stores the result of a won level. An earlier score or number of stars is kept if it was higher.
  void SaveOrUpdateLevel(int levelNo, int score, int stars);
  // Sets the highest level won. Does nothing if `highestWon` is out of range. If the player had won higher
  // levels, deletes the results of those levels, and resets the score and stars of this level to 0. The
  // deleted stars are also removed from the star chest.
  void SetLevelNo(int highestWon);

  // Returns the highest level with a stored result that the server has received, or 0.
  int GetHighestSyncedLevel() const { return _dao.GetHighestSyncedLevel(); }
  // Find results that the server hasn't received yet.
  bool AreThereUnSyncedLevelsCount() const { return _dao.AreThereUnSyncedLevelsCount(); }
  std::vector<LevelEntity> GetUnSyncedLevels() const { return _dao.GetUnSyncedLevels(); }
  // Marks the results in `sent` as known to the server, and deletes old results that the server already has.
  void MarkLevelsSynced(const std::vector<LevelEntity>& sent);
  // Marks all results as unknown to the server, for example after it has created a new account for the
  // player.
  void MarkLevelsUnsynced() { _dao.MarkAllUnsynced(); }

  // Returns the player's stage in the champions league, or 0 if the player isn't taking part. The value comes
  // from the handler of LeagueStageRequested.
  int LeagueStage() const {
    int stage = 0;
    LeagueStageRequested(stage);
    return stage;
  }
  mutable engine::Signal<int&> LeagueStageRequested;

  // Deletes all results.
  void Reset();

 private:
  void RemoveResultsFrom(int levelNo);

  LevelDao _dao;
  mutable std::optional<int> _highestLevelUserWon;  // none: has to be read from the database
};

}  // namespace game
