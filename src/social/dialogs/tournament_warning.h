// Decides when to warn that players who leave the team, or are removed from it, lose their share of a
// tournament's prize.
#pragma once

#include "data/level_helper.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_event_manager.h"

namespace game {

struct TournamentWarning {
  static bool IsTournamentRunning() { return GeneralEventManager::TeamTournament() != nullptr; }
  // Whether the player would lose their share of the tournament's prize by leaving the team.
  static bool CanLosePrize() {
    const auto* tournament = GeneralEventManager::TeamTournament();
    return tournament && tournament->IsWaitingForClaim() && !tournament->IsUserDisabled() &&
           LevelHelper::Instance()->GetHighestLevelUserWon() >= TeamTournamentEventManager::MinLevel;
  }
};

}  // namespace game
