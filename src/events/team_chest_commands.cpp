#include "events/team_chest_commands.h"

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "events/general_event_manager.h"
#include "events/team_chest_event_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Activates the next event with a team chest if it can start, and requests the state of its chest. Calls
// `onComplete` afterwards. `lastEventId`: the event that may just have made way for the next one.
void StartNextChest(int64_t teamId, int64_t lastEventId, Callback<> onComplete = {}) {
  GeneralEventManager::Instance()->ProcessEligibleEvents(GeneralEventManager::TEAM_CHEST);
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  const bool isNext = event && event->EventId() != lastEventId && !event->ChestEntity();
  if (!isNext || UserIdHelper::Instance()->TeamId() != teamId) return onComplete();
  BackendCaller::Send<TcGetStatusCommand>(teamId, event->EventId(), std::move(onComplete));
}

}  // namespace

// If the player has opened a team chest but the server hasn't confirmed that yet, reports it again. Also
// requests the state of the current team's chest, unless that is the chest being reported.
void AddTcCommands(CommandList& commands) {
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  if (!chest) return;
  const int64_t team = UserIdHelper::Instance()->TeamId();
  const int64_t claimedTeam = TeamChestEventManager::ClaimedTeamId();
  if (claimedTeam != 0) commands.Add<TcClaimCommand>(claimedTeam, chest->EventId());
  if (team != claimedTeam && FastPropertiesHelper::Instance()->IsInSocialTeam())
    commands.Add<TcGetStatusCommand>(team, chest->EventId());
}

void TcGetStatusCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.teamId = _teamId;
}

void TcGetStatusCommand::PerformSuccessOperation(Reply& reply) {
  ApplyResponse(reply);
  StartNextChest(_teamId, _eventId, _onComplete);
}

void TcGetStatusCommand::PerformFailureOperation() {
  TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (event && event->EventId() == _eventId) event->OnRefusedByBackend();
  StartNextChest(_teamId, _eventId, _onComplete);
}

void TcGetStatusCommand::ApplyResponse(const Reply& reply) const {
  LogManager::Debug(LogTags::Events, "TcGetStatusCommand {0} - {1} - {2}/{3} with team: {4}", reply.eventId,
                    reply.status, reply.progress, reply.target, reply.teamInfo.has_value());
  if (UserIdHelper::Instance()->TeamId() != _teamId) return;  // the player has changed teams since
  TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (event && event->EventId() == _eventId) event->PersistTeamChestInfo(reply);
}

bool TcClaimCommand::IsValid() { return TeamChestEventManager::ClaimedTeamId() == _teamId; }

void TcClaimCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.teamId = _teamId;
}

// Starts the next chest if it had to wait until the player had opened this one. That happens only now,
// because it deletes the record of the claim (ClaimedTeamId), without which the claim isn't sent.
void TcClaimCommand::PerformSuccessOperation(Reply&) {
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  const bool hasNextStarted = event && event->EventId() != _eventId;
  if (hasNextStarted) return;  // if there is a record now, it belongs to the next chest
  TeamChestEventManager::ClaimRewardsSynced();
  StartNextChest(_teamId, _eventId);
}

}  // namespace game
