#include "league/st_commands.h"

#include <utility>

#include "backend/command_list.h"
#include "events/general_event_manager.h"
#include "league/star_tournament_event_manager.h"
#include "shell/log_manager.h"

namespace game {

// Requests the player's state in the star tournament. If they have already claimed the prize, activates the
// next tournament first. Right after the claim, the old one stays, because the map still shows its result.
void AddStCommands(CommandList& commands) {
  // Restores the tournament if the player has returned to this account.
  StarTournamentEventManager::InsertTempEvents();
  StarTournamentEventManager* tournament = GeneralEventManager::StarTournament();
  const bool showsResult = tournament && std::exchange(tournament->WasJustClaimed, false);
  if (tournament && tournament->IsClaimed() && !showsResult) {
    GeneralEventManager& events = *GeneralEventManager::Instance();
    events.ResetAndRemoveEvent(GeneralEventManager::STAR_TOURNAMENT, tournament->EventId());
    events.ProcessEligibleEvents(GeneralEventManager::STAR_TOURNAMENT);
    tournament = nullptr;
  }
  const int64_t groupId = tournament ? tournament->GroupId() : 0;
  // When the player has just been put into a group, its ranking opens by itself, so it is needed at once.
  const bool withList = groupId == 0;
  commands.Add<StGetStatusCommand>(groupId, withList);
}

void StGetStatusCommand::Fill(Message& message) {
  message.groupId = _groupId;
  message.withList = _withList;
}

void StGetStatusCommand::PerformSuccessOperation(Reply& reply) { _onComplete(ApplyResponse(reply)); }

void StGetStatusCommand::PerformFailureOperation() {
  StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (event && event->GroupId() == _groupId) event->OnRefusedByBackend();
  _onComplete(false);
}

bool StGetStatusCommand::ApplyResponse(const Reply& reply) const {
  const auto reject = [](std::string_view reason) {
    LogManager::Debug(LogTags::Events, reason);
    return false;
  };
  if (IsOutdated()) return reject("Response is not in the same focus counter.");
  LogManager::Debug(LogTags::Events, "StGetStatusCommand {0} - {1} - {2} - {3}", reply.status, reply.groupId,
                    reply.rank, reply.members.size());
  StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (reply.status == TournamentEventManager::StatusError) {
    if (event && event->GroupId() == _groupId) event->OnUnknownToBackend();
    return reject("StGetStatusCommand received status error.");
  }
  if (!event) return reject("StGetStatusCommand no star tournament event exists.");
  if (reply.status == TournamentEventManager::StatusThrottled) {
    event->ThrottledByBackend();
    return reject("StGetStatusCommand star tournament status is throttled.");
  }
  if (_groupId != 0 && _groupId != event->GroupId())
    return reject("StGetStatusCommand status is for the previous star tournament.");
  const auto rejectAsUnknown = [&](std::string_view reason) {
    event->OnUnknownToBackend();
    return reject(reason);
  };
  if (event->IsFollowedBy(reply.groupId))
    return rejectAsUnknown("StGetStatusCommand status is for a later star tournament.");
  if (event->HasInvalidPrizes())
    return rejectAsUnknown("StGetStatusCommand star tournament has no valid prizes.");
  event->UpdateFromBackend(reply);
  return true;
}

void StClaimCommand::PerformSuccessOperation(Reply& reply) {
  LogManager::Debug(LogTags::Events, "StClaimCommand success = {0}.", reply.success);
  _onComplete(reply.success != 0 ? ClaimResult::Granted : ClaimResult::Refused);
}

}  // namespace game
