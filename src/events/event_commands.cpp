#include "events/event_commands.h"

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/tween.h"
#include "events/event_data_helper.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_event_manager.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "league/st_commands.h"
#include "map/map_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

void ShowNews() {
  if (MapManager* map = MapManager::Instance()) map->StartAnimationFlowOnFocusIn();
}

int64_t TeamTournamentId() {
  const TeamTournamentEventManager* tournament = GeneralEventManager::TeamTournament();
  return tournament ? tournament->EventId() : 0;
}

void RequestEventStates(int64_t knownTournament);

// Called when the request for the team's state in this tournament has ended. If the response has activated
// another tournament, requests the team's state in that one, too.
void OnTournamentStateReceived(int64_t tournament) {
  if (TeamTournamentId() == tournament)
    ShowNews();
  else
    RequestEventStates(tournament);
}

// Requests the state of the player's team in events for which it isn't known yet. Afterwards, the map opens
// the dialogs that are due. `knownTournament`: the tournament whose state was requested last.
void RequestEventStates(int64_t knownTournament) {
  constexpr int64_t unknownGroup = 0;
  const int64_t team = UserIdHelper::Instance()->TeamId(), tournament = TeamTournamentId();
  const TeamChestEventManager* chest = GeneralEventManager::TeamChest();
  const bool isInTeam = FastPropertiesHelper::Instance()->IsInSocialTeam();
  CommandList requests;
  if (isInTeam && chest && !chest->ChestEntity())
    requests.Add<TcGetStatusCommand>(team, chest->EventId(), ShowNews);
  if (isInTeam && tournament != 0 && tournament != knownTournament)
    requests.Add<TtGetStatusCommand>(tournament, unknownGroup, team,
                                     [tournament](bool) { OnTournamentStateReceived(tournament); });
  if (requests.Empty())
    ShowNews();
  else
    BackendCaller::Send(std::move(requests));
}

}  // namespace

void AddEventCommands(CommandList& commands) {
  commands.Add<GetEventsCommand>();
  // If one of these functions fails, the others still add their commands.
  for (const auto add : {AddTcCommands, AddTtCommands, AddStCommands})
    engine::RunGuarded("EventCommands", [&] { add(commands); });
}

void GetEventsCommand::PerformSuccessOperation(Reply& reply) {
  if (IsOutdated()) return LogManager::Debug(LogTags::Events, "Response is not in the same focus counter.");
  // Ignore the response if the player's levels haven't arrived from the server yet, because the levels
  // determine which events are meant for the player. The map requests the events again once the levels have
  // arrived.
  if (UserIdHelper::Instance()->IsProgressMissing()) return;
  const int64_t known = TeamTournamentId();
  EventDataHelper::Instance()->UpdateEventsFromBackend(reply.events);
  // Waits until the other replies in the same response have been handled, because they may contain the
  // states.
  engine::CallLater(nullptr, 0, [known] { RequestEventStates(known); });
}

}  // namespace game
