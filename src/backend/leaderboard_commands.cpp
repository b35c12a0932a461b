#include "backend/leaderboard_commands.h"

#include "data/keys.h"
#include "data/players_leaderboard_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/team_leaderboard_dao.h"
#include "shell/task.h"

namespace game {

void GetPlayersLeaderboardCommand::PerformSuccessOperation(Reply& reply) {
  PlayersLeaderboardDAO::Instance()->UpdateFromBackend(reply, LeaderboardType::Global);
  _onComplete(true);
}

void GetTeamLeaderboardCommand::PerformSuccessOperation(Reply& reply) {
  TeamLeaderboardDAO::Instance()->UpdateFromBackend(reply, LeaderboardType::Global);
  _onComplete(true);
}

void GetAllLeaderboardsCommand::PerformSuccessOperation(Reply& reply) {
  StartTask(Store(std::move(reply), std::move(_onComplete)), LifeTime::App);
}

// One list a frame: they are long.
engine::Routine GetAllLeaderboardsCommand::Store(Reply reply, Callback<bool> onComplete) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyCountry, reply.nativeName);
  TeamLeaderboardDAO& teams = *TeamLeaderboardDAO::Instance();
  PlayersLeaderboardDAO& players = *PlayersLeaderboardDAO::Instance();
  teams.UpdateFromBackend(reply.globalTeamLeaderboard.value_or(wire::GetTeamLeaderboardResponseMessage{}),
                          LeaderboardType::Global);
  co_await engine::NextFrame();
  teams.UpdateFromBackend(reply.localTeamLeaderboard.value_or(wire::GetTeamLeaderboardResponseMessage{}),
                          LeaderboardType::Local);
  co_await engine::NextFrame();
  players.UpdateFromBackend(
      reply.globalPlayerLeaderboard.value_or(wire::GetPlayersLeaderboardResponseMessage{}),
      LeaderboardType::Global);
  co_await engine::NextFrame();
  players.UpdateFromBackend(
      reply.localPlayerLeaderboard.value_or(wire::GetPlayersLeaderboardResponseMessage{}),
      LeaderboardType::Local);
  onComplete(true);
}

}  // namespace game
