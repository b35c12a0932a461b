#include "events/event_commands.h"

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "engine/tween.h"
#include "events/event_data_helper.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_event_manager.h"
#include "events/team_tournament_commands.h"
#include "league/st_commands.h"
#include "map/map_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

void ShowWhatIsNew() {
  if (MapManager* map = MapManager::Instance()) map->StartAnimationFlowOnFocusIn();
}

}  // namespace

void AddEventCommands(CommandList& commands, bool focusIn) {
  commands.Add<GetEventsCommand>(focusIn);
  AddTcCommands(commands);
  AddTtCommands(commands);
  AddStCommands(commands);
}

// The map waits until everything that was asked for together has been heard, and how a new chest stands.
void GetEventsCommand::PerformSuccessOperation(Reply& reply) {
  if (IsLate()) return LogManager::Debug(LogTags::Events, "Response is not in the same focus counter.");
  EventDataHelper::Instance()->UpdateEventsFromBackend(reply.events);
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  if (chest && FastPropertiesHelper::Instance()->IsInSocialTeam() && !chest->ChestEntity())
    BackendCaller::Send<TcGetStatusCommand>(UserIdHelper::Instance()->TeamId(), chest->EventId(),
                                            [focusIn = _focusIn] {
                                              if (focusIn) ShowWhatIsNew();
                                            });
  else if (_focusIn)
    engine::CallLater(0, ShowWhatIsNew);
}

}  // namespace game
