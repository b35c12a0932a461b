#include "dialogs/level_report.h"

#include "board/level.h"
#include "board/level_builder.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "devtools/level_loader_controller.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "engine/texts.h"
#include "events/champions_league_helper.h"
#include "map/crown_display.h"
#include "play/score_manager.h"

namespace game {

std::string LevelTitle(int levelNo) {
  const int fake = LevelLoaderController::FakeLevelNo;
  return engine::Format(engine::Term("TavoChestLevel"), fake >= 0 ? fake : levelNo);
}

std::string PlayedLevelTitle(const Level& level) {
  return LevelBuilder::LastLevel->IsClLevel ? ChampionsLeagueHelper::StageString()
                                            : LevelTitle(level.LevelNo);
}

JsonLevelEndData ReportLevelEnd(const Level& level) {
  const bool league = LevelBuilder::LastLevel->IsClLevel;
  JsonLevelEndData data;
  data.user_id = std::to_string(UserIdHelper::Instance()->UserId);
  data.level = league ? -level.LevelNo : level.LevelNo;
  data.level_max = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  data.level_name = level.Name;
  data.number_of_ego_shown = level.EgoDialogIndex;
  data.user_score = ScoreManager::Score();
  data.moves_given = level.LevelMoves + level.CurrentLevelBuilder->LevelMoveABCount() +
                     (league ? ChampionsLeagueHelper::MoveCount() : 0);
  if (level.StartTime() > 0) data.duration = int(engine::Clock::Current().SinceStart() - level.StartTime());
  data.cl_stage = ChampionsLeagueHelper::CurrentStage();
  data.data.inventory.FillInventoryData();
  data.data.crown = CrownDisplay::GetPreviousCrownStage();
  return data;
}

}  // namespace game
