// How far the player has come, and how well each level went.
#pragma once

#include <optional>
#include <vector>

#include "data/level_dao.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The results of the levels won. The current level, the one to play next, is the highest level won plus one.
class LevelHelper : public engine::Object, public engine::RunService<LevelHelper> {
 public:
  LevelHelper();

  // 0 before the first win. Costs no query until something changes.
  int GetHighestLevelUserWon() const;
  // The best result of a level; one without an id when the level was never won.
  LevelEntity GetLevelEntity(int levelNo) const { return _dao.GetLevelEntity(levelNo); }
  // Stores the result of a won level. Score and stars only ever improve, each on its own.
  void SaveOrUpdateLevel(int levelNo, int score, int stars);
  // Makes that level the highest one won. Going back deletes the results from there on and takes their stars
  // from the star chest. Nothing happens for a number beyond the levels that exist.
  void SetLevelNo(int levelNo);

  // The highest level that the server has confirmed, or 0.
  int HighestLevelConfirmed() const { return _dao.GetHighestSyncedLevel(); }
  // The results that the server doesn't have, if any.
  bool AreThereUnSyncedLevelsCount() const { return _dao.AreThereUnSyncedLevelsCount(); }
  std::vector<LevelEntity> GetUnSyncedLevels() const { return _dao.GetUnSyncedLevels(); }
  // The server has these results, as GetUnSyncedLevels gave them. Old ones that it has are dropped here.
  void MarkLevelsSynced(const std::vector<LevelEntity>& sent);
  // Another account of the server goes on with them, and knows none.
  void MarkLevelsUnsynced() { _dao.MarkAllUnsynced(); }

  // The stage of the champions league that the player is at, or 0. The league tells it.
  int LeagueStage() const {
    int stage = 0;
    LeagueStageAsked(stage);
    return stage;
  }
  mutable engine::Signal<int&> LeagueStageAsked;

  // Forgets all results, when the account changes.
  void Reset();

 private:
  void GoBackTo(int levelNo);

  LevelDao _dao;
  mutable std::optional<int> _highestLevelUserWon;  // none: has to be read
};

}  // namespace game
