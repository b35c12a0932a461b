#include "events/team_chest_commands.h"

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "events/general_event_manager.h"
#include "events/team_chest_event_manager.h"
#include "shell/log_manager.h"

namespace game {

void AddTcCommands(CommandList& commands) {
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  if (!chest) return;
  const int64_t claimed = TeamChestEventManager::ClaimedTeamId(), team = UserIdHelper::Instance()->TeamId();
  if (claimed != 0) commands.Add<TcClaimCommand>(claimed, chest->EventId());
  if (team != claimed && FastPropertiesHelper::Instance()->IsInSocialTeam())
    commands.Add<TcGetStatusCommand>(team, chest->EventId());
}

void TcGetStatusCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.teamId = _teamId;
}

void TcGetStatusCommand::PerformSuccessOperation(Reply& reply) {
  ApplyResponse(reply);
  if (!RequestNextChest()) _onComplete();
}

void TcGetStatusCommand::PerformFailureOperation() {
  TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (event && event->EventId() == _eventId) event->OnRefusedByBackend();
  if (!RequestNextChest()) _onComplete();
}

// If the next event with a team chest can start, activates it and requests the state of its chest. Returns
// whether a request was sent.
bool TcGetStatusCommand::RequestNextChest() {
  GeneralEventManager::Instance()->ProcessEligibleEvents(GeneralEventManager::TEAM_CHEST);
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  const bool isNext = event && event->EventId() != _eventId && !event->ChestEntity();
  if (!isNext || UserIdHelper::Instance()->TeamId() != _teamId) return false;
  BackendCaller::Send<TcGetStatusCommand>(_teamId, event->EventId(), std::move(_onComplete));
  return true;
}

void TcGetStatusCommand::ApplyResponse(const Reply& reply) const {
  LogManager::Debug(LogTags::Events, "TcGetStatusCommand {0} - {1} - {2}/{3} with team: {4}", reply.eventId,
                    reply.status, reply.progress, reply.target, reply.teamInfo.has_value());
  if (UserIdHelper::Instance()->TeamId() != _teamId) return;  // the player has changed teams since
  TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (!event || event->EventId() != _eventId) return;
  const bool isKnown = reply.teamInfo && reply.status != TeamChestEventManager::ChestStatusError;
  if (isKnown)
    event->PersistTeamChestInfo(reply);
  else
    event->OnUnknownToBackend();
}

bool TcClaimCommand::IsValid() { return TeamChestEventManager::ClaimedTeamId() == _teamId; }

void TcClaimCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.teamId = _teamId;
}

void TcClaimCommand::PerformSuccessOperation(Reply&) { TeamChestEventManager::ClaimRewardsSynced(); }

}  // namespace game
