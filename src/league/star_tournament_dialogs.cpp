#include "league/star_tournament_dialogs.h"

#include <utility>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/inventory_item_type.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "events/event_commands.h"
#include "events/general_event_manager.h"
#include "league/player_ranking.h"
#include "league/rank_result.h"
#include "league/st_commands.h"
#include "league/star_tournament_event_manager.h"
#include "ui/countdown.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<StarTournamentAnnouncementDialog> registeredAnnouncement{
    "StarTournamentAnnouncementDialog"};
const engine::Register<StarTournamentInfoDialog> registeredInfo{"StarTournamentInfoDialog"};
const engine::Register<StarTournamentResultDialog> registeredResult{"StarTournamentResultDialog"};
const engine::Register<StarTournamentRewardsDialog> registeredRewards{"StarTournamentRewardsDialog"};

// Shows the members of the player's group. Returns false if none are known.
bool ShowGroup(PlayerRanking& ranking) {
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event || event->Leaderboard.empty()) return false;
  ranking.Show(event->Ranking());
  return true;
}

void ShowResult(RankResult& result, const PlayerRanking& ranking) {
  if (const RankedPlayer* own = ranking.OwnRow()) result.Show(own->Rank, own->Prize);
}

}  // namespace

// --- During the tournament ---

void StarTournamentInfoDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Ranking", Ranking);
  fields("Countdown", Countdown);
  fields("LoadingIndicator", LoadingIndicator);
  fields("RankText", RankText);
}

void StarTournamentInfoDialog::OnStart() {
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event) return;
  Countdown->Start(event->Duration());
  LoadingIndicator->SetActive(true);
  BackendCaller::Send<StGetStatusCommand>(event->GroupId(), true, [dialog = engine::Ref(this)](bool success) {
    if (dialog) dialog->OnCommandResponse(success);
  });
}

// Called when the request for the ranking has succeeded or failed. Shows the latest known ranking. If none is
// known, closes the dialog with an error message.
void StarTournamentInfoDialog::OnCommandResponse(bool success) {
  LoadingIndicator->SetActive(false);
  if (!ShowGroup(*Ranking)) {
    ToastManager::ShowTerm("Error_Connection");
    return CloseWhenInFront();
  }
  _isDialogReady = success;
  if (const RankedPlayer* own = Ranking->OwnRow()) RankText->SetText(std::to_string(own->Rank));
}

// Asks players without a nickname for one, unless the server hasn't responded.
void StarTournamentInfoDialog::OnDialogClosed() {
  const RankedPlayer* own = Ranking->OwnRow();
  const bool isNameless = own && own->NickName.empty() && UserIdHelper::Instance()->NickName().empty();
  if (_isDialogReady && isNameless) {
    const char* name = "StarTournamentCreateUserDialog";
    if (auto* prompt = DialogManager::Instance()->ShowDialog<OnCloseCallbackDialog>(name))
      prompt->SetOnDialogClosedCallback(TakeCallback());
  }
  OnCloseCallbackDialog::OnDialogClosed();
}

// --- After the tournament ---

void StarTournamentResultDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Ranking", Ranking);
  fields("Result", Result);
}

void StarTournamentResultDialog::OnStart() {
  if (ShowGroup(*Ranking)) return ShowResult(*Result, *Ranking);
  ToastManager::ShowTerm("Error_Connection");
  Close();
}

void StarTournamentRewardsDialog::Describe(engine::Fields& fields) {
  EventRewardsDialog::Describe(fields);
  fields("Ranking", Ranking);
  fields("Result", Result);
}

void StarTournamentRewardsDialog::OnStart() {
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event) return;
  LoadingIndicator->SetActive(true);
  CommandList commands;
  if (ShouldCallGetEventsCommand) commands.Add<GetEventsCommand>();
  commands.Add<StGetStatusCommand>(event->GroupId(), true, [dialog = engine::Ref(this)](bool success) {
    if (dialog) dialog->OnCommandResponse(success);
  });
  BackendCaller::Send(std::move(commands));
}

void StarTournamentRewardsDialog::OnCommandResponse(bool success) {
  LoadingIndicator->SetActive(false);
  if (!ShowGroup(*Ranking)) return CloseWithError();
  _isDialogReady = success;
  ShowResult(*Result, *Ranking);
  if (ShouldClaim()) ButtonText->SetTerm("Claim");
}

bool StarTournamentRewardsDialog::ShouldClaim() const {
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  return Prize().Type != InventoryItemType::None && event && event->Duration() == 0 &&
         event->Status() == TournamentEventManager::StatusJoined;
}

Reward StarTournamentRewardsDialog::Prize() const {
  const RankedPlayer* own = Ranking->OwnRow();
  return own ? own->Prize : Reward{};
}

void StarTournamentRewardsDialog::RequestPrize(std::function<void(bool)> onResponse) {
  StarTournamentEventManager& event = *GeneralEventManager::StarTournament();
  event.ClaimRewards([onResponse, id = event.EventId(), rank = event.Rank(), prize = Prize()](bool success) {
    onResponse(success);
    if (success) EventSender::SendStClaimEvent(id, rank, {prize});
  });
}

void StarTournamentRewardsDialog::ContinueWithoutPrize() {
  StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event || event->Duration() > 0) return;
  const bool isReported = event->Status() == TournamentEventManager::StatusOver;
  event->ContinueRewards();
  if (!isReported) EventSender::SendStClaimEvent(event->EventId(), event->Rank(), {Prize()});
}

}  // namespace game
