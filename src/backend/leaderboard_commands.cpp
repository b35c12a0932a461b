#include "backend/leaderboard_commands.h"

#include <exception>
#include <optional>

#include "data/keys.h"
#include "data/players_leaderboard_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/team_leaderboard_dao.h"
#include "engine/guard.h"
#include "shell/task.h"

namespace game {
namespace {

void StoreTeams(const std::optional<wire::GetTeamLeaderboardResponseMessage>& list, LeaderboardType type) {
  TeamLeaderboardDAO::Instance()->UpdateFromBackend(list.value_or(wire::GetTeamLeaderboardResponseMessage{}),
                                                    type);
}

void StorePlayers(const std::optional<wire::GetPlayersLeaderboardResponseMessage>& list,
                  LeaderboardType type) {
  PlayersLeaderboardDAO::Instance()->UpdateFromBackend(
      list.value_or(wire::GetPlayersLeaderboardResponseMessage{}), type);
}

}  // namespace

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

// Stores one list per frame, as the lists are long. If one can't be stored, skips the rest and reports a
// failure.
engine::Routine GetAllLeaderboardsCommand::Store(Reply reply, Callback<bool> onComplete) {
  try {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyCountry, reply.nativeName);
    StoreTeams(reply.globalTeamLeaderboard, LeaderboardType::Global);
    co_await engine::NextFrame();
    StoreTeams(reply.localTeamLeaderboard, LeaderboardType::Local);
    co_await engine::NextFrame();
    StorePlayers(reply.globalPlayerLeaderboard, LeaderboardType::Global);
    co_await engine::NextFrame();
    StorePlayers(reply.localPlayerLeaderboard, LeaderboardType::Local);
  } catch (const std::exception& error) {
    engine::ReportFailure("GetAllLeaderboardsCommand", error.what());
    co_return onComplete(false);
  }
  co_await engine::NextFrame();
  onComplete(true);
}

}  // namespace game
