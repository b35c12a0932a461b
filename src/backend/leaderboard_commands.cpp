#include "backend/leaderboard_commands.h"

#include <functional>
#include <optional>

#include "data/keys.h"
#include "data/players_leaderboard_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/team_leaderboard_dao.h"
#include "engine/guard.h"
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

// Stores one list per frame, as the lists are long. If one can't be stored, skips the rest and reports a
// failure.
engine::Routine GetAllLeaderboardsCommand::Store(Reply reply, Callback<bool> onComplete) {
  using Teams = wire::GetTeamLeaderboardResponseMessage;
  using Players = wire::GetPlayersLeaderboardResponseMessage;
  const auto storeTeams = [](const std::optional<Teams>& list, LeaderboardType type) {
    TeamLeaderboardDAO::Instance()->UpdateFromBackend(list.value_or(Teams{}), type);
  };
  const auto storePlayers = [](const std::optional<Players>& list, LeaderboardType type) {
    PlayersLeaderboardDAO::Instance()->UpdateFromBackend(list.value_or(Players{}), type);
  };
  const std::function<void()> steps[] = {
      [&] {
        SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyCountry, reply.nativeName);
        storeTeams(reply.globalTeamLeaderboard, LeaderboardType::Global);
      },
      [&] { storeTeams(reply.localTeamLeaderboard, LeaderboardType::Local); },
      [&] { storePlayers(reply.globalPlayerLeaderboard, LeaderboardType::Global); },
      [&] { storePlayers(reply.localPlayerLeaderboard, LeaderboardType::Local); }};
  for (const auto& store : steps) {
    if (!engine::RunGuarded("GetAllLeaderboardsCommand", store)) co_return onComplete(false);
    co_await engine::NextFrame();
  }
  onComplete(true);
}

}  // namespace game
