#include "events/event_commands.h"

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "events/event_data_helper.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_event_manager.h"
#include "shell/log_manager.h"

namespace game {

void GetEventsCommand::PerformSuccessOperation(Reply& reply) {
  StartAnimationFlowOnFocusIn = false;
  if (IsLate()) return LogManager::Debug(LogTags::Events, "Response is not in the same focus counter.");
  EventDataHelper::Instance()->UpdateEventsFromBackend(reply.events);
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  if (chest && FastPropertiesHelper::Instance()->IsInSocialTeam() && !chest->ChestEntity())
    BackendCaller::Send<TcGetStatusCommand>(UserIdHelper::Instance()->TeamId(), chest->EventId(), _focusIn);
  else
    StartAnimationFlowOnFocusIn = _focusIn;
}

}  // namespace game
