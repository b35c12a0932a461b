#include "events/event_commands.h"

#include "events/event_data_helper.h"
#include "shell/log_manager.h"

namespace game {

void GetEventsCommand::PerformSuccessOperation(Reply& reply) {
  StartAnimationFlowOnFocusIn = false;
  if (IsLate()) return LogManager::Debug(LogTags::Events, "Response is not in the same focus counter.");
  EventDataHelper::Instance()->UpdateEventsFromBackend(reply.events);
  StartAnimationFlowOnFocusIn = _focusIn;
}

}  // namespace game
