#include "league/cl_commands.h"

#include "data/level_helper.h"
#include "league/champions_league_helper.h"

namespace game {

void CLGetStatusCommand::Fill(Message& message) {
  message.maxLevel = LevelHelper::Instance()->GetHighestLevelUserWon();
  if (ChampionsLeagueHelper::IsInChampionsLeague()) message.groupId = ChampionsLeagueHelper::GroupId();
}

void CLJoinCommand::Fill(Message& message) {
  message.ClId = ChampionsLeagueHelper::LeagueId();
  message.nickname = _nickname;
}

void CLGetLeaderboardCommand::Fill(Message& message) { message.groupId = ChampionsLeagueHelper::GroupId(); }

bool CLSyncLevelCommand::IsValid() {
  return ChampionsLeagueHelper::HasEntered() && !ChampionsLeagueHelper::IsLevelsSynced();
}

void CLSyncLevelCommand::Fill(Message& message) {
  message.index = _levelNo = ChampionsLeagueHelper::LevelNo();
  message.levelId = ChampionsLeagueHelper::Level();
  message.star = _stars = ChampionsLeagueHelper::TotalStarCountSinceLevelSync();
  message.ClId = ChampionsLeagueHelper::LeagueId();
}

void CLSyncLevelCommand::PerformSuccessOperation(Reply&) {
  ChampionsLeagueHelper::Instance()->LevelSynced(_levelNo, _stars);
}

}  // namespace game
