#include "dialogs/level_title.h"

#include "board/attempt.h"
#include "engine/format.h"
#include "engine/texts.h"

namespace game {

std::string LevelTitle(int levelNo) { return engine::Format(engine::Term("TavoChestLevel"), levelNo); }

std::string LevelTitle(const Attempt& attempt) {
  if (attempt.IsLeague()) return engine::Format(engine::Term("Stage"), attempt.LeagueStage);
  return LevelTitle(attempt.FakeLevelNo >= 0 ? attempt.FakeLevelNo : attempt.LevelNo);
}

}  // namespace game
