// Whoever leaves a team during its tournament gets no share of the prize.
#pragma once

#include "data/level_helper.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_event_manager.h"

namespace game {

struct TournamentWarning {
  // There is a tournament at all.
  static bool IsRunning() { return GeneralEventManager::TeamTournament() != nullptr; }
  // The player's team takes part in it, or his share of its prize still waits.
  static bool IsPlaying() {
    const auto* tournament = GeneralEventManager::TeamTournament();
    return tournament && tournament->IsWaitingForClaim() && !tournament->IsUserDisabled() &&
           LevelHelper::Instance()->GetHighestLevelUserWon() >= TeamTournamentEventManager::MinLevel;
  }
};

}  // namespace game
