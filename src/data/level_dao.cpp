#include "data/level_dao.h"

#include "data/sqlite_database.h"

namespace game {

LevelDao::LevelDao()
    : GenericDao("Levels", AutoIncrement,
                 {{"levelNo", "INTEGER NOT NULL", &LevelEntity::LevelNo},
                  {"score", "INTEGER NOT NULL DEFAULT 0", &LevelEntity::Score},
                  {"stars", "INTEGER NOT NULL DEFAULT 0", &LevelEntity::Stars},
                  {"synced", "INTEGER NOT NULL DEFAULT 0", &LevelEntity::Synced}}) {}

LevelEntity LevelDao::GetLevelEntity(int levelNo) const {
  return FindFirst("where levelNo = ? limit 1", {levelNo}).value_or(LevelEntity{{}, levelNo});
}

int LevelDao::GetHighestLevelUserWon() const {
  return Rows().Database().ExecuteQuery("select max(levelNo) from Levels")[0][0].AsInt();
}

void LevelDao::MarkSynced(const LevelEntity& sent) {
  Rows().Database().ExecuteUpdate(
      "update Levels set synced = 1 where levelNo = ? and score = ? and stars = ?",
      {sent.LevelNo, sent.Score, sent.Stars});
}

void LevelDao::MarkAllUnsynced() { Rows().Database().ExecuteUpdate("update Levels set synced = 0", {}); }

int LevelDao::RemoveLevelsFrom(int levelNo) {
  int stars = 0;
  for (const LevelEntity& level : Find("where levelNo >= ?", {levelNo})) stars += level.Stars;
  Rows().Delete("where levelNo >= ?", {levelNo});
  return stars;
}

void LevelDao::RemoveSynced() {
  Rows().Delete(
      "where id in (select id from Levels where synced = 1 and levelNo < (select max(levelNo) from Levels) "
      "limit 300)");
}

}  // namespace game
