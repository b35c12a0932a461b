#include "events/team_chest_commands.h"

#include "backend/command_list.h"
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
  message.eventId = int32_t(_eventId);
  message.teamId = _teamId;
}

void TcGetStatusCommand::PerformSuccessOperation(Reply& reply) {
  TellManager(reply);
  _onComplete();
}

void TcGetStatusCommand::TellManager(const Reply& reply) const {
  LogManager::Debug(LogTags::Events, "TcGetStatusCommand {0} - {1} - {2}/{3} with team: {4}", reply.eventId,
                    reply.status, reply.progress, reply.target, reply.teamInfo.has_value());
  if (!reply.teamInfo || reply.status == TeamChestEventManager::ChestStatusError) return;
  if (UserIdHelper::Instance()->TeamId() != _teamId) return;  // the player has changed teams since
  if (TeamChestEventManager* event = GeneralEventManager::TeamChest()) event->PersistTeamChestInfo(reply);
}

void TcClaimCommand::Fill(Message& message) {
  message.eventId = _eventId;
  message.teamId = _teamId;
}

void TcClaimCommand::PerformSuccessOperation(Reply&) { TeamChestEventManager::ClaimRewardsSynced(); }

}  // namespace game
