#include "events/team_tournament_commands.h"

#include "backend/command_list.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_event_manager.h"
#include "shell/log_manager.h"

namespace game {

// Requests the state of the player's team in the team tournament. While the team is taking part, that is only
// necessary if the server throttled the last request.
void AddTtCommands(CommandList& commands) {
  using Manager = TeamTournamentEventManager;
  Manager::InsertTempEvents();  // restores the tournament if the player has returned to this account
  if (!FastPropertiesHelper::Instance()->IsInSocialTeam()) return;
  const Manager* tournament = GeneralEventManager::TeamTournament();
  if (tournament && tournament->Status() == Manager::StatusOver) {  // the next one may replace it
    GeneralEventManager::Instance()->ProcessEligibleEvents(GeneralEventManager::TEAM_TOURNAMENT);
    tournament = GeneralEventManager::TeamTournament();
  }
  if (!tournament) return;
  const bool isPlaying = tournament->Status() > Manager::StatusOpen && tournament->Duration() > 0;
  if (isPlaying && !tournament->IsThrottled()) return;
  commands.Add<TtGetStatusCommand>(tournament->EventId(), tournament->GroupId(),
                                   UserIdHelper::Instance()->TeamId());
}

void TtGetStatusCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.groupId = _groupId;
  message.teamId = _teamId;
}

void TtGetStatusCommand::PerformSuccessOperation(Reply& reply) {
  const bool isKnown = ApplyResponse(reply);
  StartNextTournament();
  _onComplete(isKnown);
}

void TtGetStatusCommand::PerformFailureOperation() {
  TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (event && event->EventId() == _eventId) event->OnRefusedByBackend();
  StartNextTournament();
  _onComplete(false);
}

// Activates the next tournament if none is active any more.
void TtGetStatusCommand::StartNextTournament() {
  if (!GeneralEventManager::TeamTournament())
    GeneralEventManager::Instance()->ProcessEligibleEvents(GeneralEventManager::TEAM_TOURNAMENT);
}

bool TtGetStatusCommand::ApplyResponse(const Reply& reply) const {
  const auto reject = [](std::string_view reason, const auto&... values) {
    LogManager::Debug(LogTags::Events, reason, values...);
    return false;
  };
  if (IsOutdated()) return reject("Response is not in the same focus counter.");
  LogManager::Debug(LogTags::Events, "TtGetStatusCommand {0} - {1} - {2} - {3} - {4}", reply.status,
                    reply.groupId, reply.teamId, reply.claimed, reply.disabled);
  TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (reply.status == TournamentEventManager::StatusError) {
    if (event && event->EventId() == _eventId) event->OnUnknownToBackend();
    return reject("TtGetStatusCommand received status error.");
  }
  if (!event) return reject("TtGetStatusCommand no team tournament event exists.");
  if (reply.status == TournamentEventManager::StatusThrottled) {
    event->ThrottledByBackend();
    return reject("TtGetStatusCommand team tournament status is throttled.");
  }
  if (event->EventId() != _eventId)
    return reject("TtGetStatusCommand status is for previous event: {0} / {1}", _eventId, event->EventId());
  if (UserIdHelper::Instance()->TeamId() != _teamId)
    return reject("The player has changed teams in the meantime.");
  if (event->HasInvalidPrizes()) {
    event->OnUnknownToBackend();
    return reject("TtGetStatusCommand team tournament has no valid prizes.");
  }
  event->UpdateFromBackend(reply);
  return true;
}

void TtClaimCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.rank = _rank;
}

void TtClaimCommand::PerformSuccessOperation(Reply& reply) {
  LogManager::Debug(LogTags::Events, "TtClaimCommand success = {0}.", reply.success);
  _onComplete(reply.success != 0 ? ClaimResult::Granted : ClaimResult::Refused);
}

}  // namespace game
