// Decides when to warn players that they lose their share of the prize if they leave the team during a
// tournament.
#pragma once

#include "data/level_helper.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_event_manager.h"

namespace game {

struct TournamentWarning {
  // Whether there is a team tournament at all.
  static bool IsTournamentRunning() { return GeneralEventManager::TeamTournament() != nullptr; }
  // Whether the player's team takes part in it, or the player can still claim a share of the prize.
  static bool CanLosePrize() {
    const auto* tournament = GeneralEventManager::TeamTournament();
    return tournament && tournament->IsWaitingForClaim() && !tournament->IsUserDisabled() &&
           LevelHelper::Instance()->GetHighestLevelUserWon() >= TeamTournamentEventManager::MinLevel;
  }
};

}  // namespace game
