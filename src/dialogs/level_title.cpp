#include "dialogs/level_title.h"

#include "board/level_outcome.h"
#include "devtools/level_loader_controller.h"
#include "engine/format.h"
#include "engine/texts.h"

namespace game {

std::string LevelTitle(int levelNo) {
  const int fake = LevelLoaderController::FakeLevelNo;
  return engine::Format(engine::Term("TavoChestLevel"), fake >= 0 ? fake : levelNo);
}

std::string LevelTitle(const LevelOutcome& outcome) {
  return outcome.IsLeague ? outcome.StageTitle : LevelTitle(outcome.LevelNo);
}

}  // namespace game
