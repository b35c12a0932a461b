#include "events/team_tournament_dialogs.h"

#include <utility>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/inventory_item_type.h"
#include "data/user_id_helper.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_commands.h"
#include "events/team_tournament_event_manager.h"
#include "events/team_tournament_lists.h"
#include "map/map_manager.h"
#include "ui/countdown.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<TeamTournamentAnnouncementDialog> registeredAnnouncement{
    "TeamTournamentAnnouncementDialog"};
const engine::Register<TeamTournamentInfoDialog> registeredInfo{"TeamTournamentInfoDialog"};
const engine::Register<TeamTournamentRewardsDialog> registeredRewards{"TeamTournamentRewardsDialog"};

constexpr std::string_view collectAnimation = "TeamTournamentDialogCollectAnimation";

// Requests the state of the tournament, unless the last response is recent enough. `onComplete` receives true
// if the state is up to date.
void RefreshStatus(const TeamTournamentEventManager& event, std::function<void(bool)> onComplete) {
  if (!event.ShouldUpdateFromBackend()) return onComplete(true);
  BackendCaller::Send<TtGetStatusCommand>(event.EventId(), event.GroupId(),
                                          UserIdHelper::Instance()->TeamId(), std::move(onComplete));
}

void SendClaimEvent(int64_t eventId, int rank, int members, int coins) {
  JsonTeamTournament data;
  data.member_count = members;
  data.gifts.coin = coins;
  EventSender::SendTtClaimEvent(eventId, rank, data);
}

}  // namespace

// --- Announcement ---

void TeamTournamentAnnouncementDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("InfoText", InfoText);
  fields("ButtonText", ButtonText);
  fields.Action("ShowSocialTabIfNeeded", [this] { ShowSocialTabIfNeeded(); });
}

void TeamTournamentAnnouncementDialog::DialogCreated() {
  OnCloseCallbackDialog::DialogCreated();
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event) return;
  _shouldOpenSocialTab = !FastPropertiesHelper::Instance()->IsInSocialTeam();
  if (_shouldOpenSocialTab) {
    InfoText->SetTerm("TeamTournamentJoin");
    return ButtonText->SetTerm("Join");
  }
  const int limit = event->Config().userRewardLimit;
  if (UserIdHelper::Instance()->TeamMemberCount() < limit)
    InfoText->SetText(engine::Format(engine::Term("TeamTournamentPlayerLimit"), limit));
}

void TeamTournamentAnnouncementDialog::OnStart() {
  CurrentAnimator->Play(collectAnimation);
  if (const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament())
    RefreshStatus(*event, [](bool) {});
}

void TeamTournamentAnnouncementDialog::ShowSocialTabIfNeeded() {
  MapManager* map = MapManager::Instance();
  if (_shouldOpenSocialTab && map) map->OpenTeams();
  Close();
}

// --- During the tournament ---

void TeamTournamentInfoDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Lists", Lists);
  fields("CurrentAnimator", CurrentAnimator);
  fields("LoadingIndicator", LoadingIndicator);
  fields("InfoPanel", InfoPanel);
  fields("ResultPanel", ResultPanel);
  fields("Countdown", Countdown);
}

void TeamTournamentInfoDialog::OnStart() {
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event) return;
  const bool isOver = event->Status() == TournamentEventManager::StatusOver;
  InfoPanel->SetActive(!isOver);
  ResultPanel->SetActive(isOver);
  if (!isOver) CurrentAnimator->Play(collectAnimation);
  Countdown->Start(event->Duration());
  LoadingIndicator->SetActive(true);
  RefreshStatus(*event, [dialog = engine::Ref<TeamTournamentInfoDialog>(this)](bool) {
    if (dialog) dialog->OnCommandResponse();
  });
}

// Called when the rankings are up to date, or when the request for them has failed. Shows the latest known
// rankings. If none are known, closes the dialog with an error message.
void TeamTournamentInfoDialog::OnCommandResponse() {
  LoadingIndicator->SetActive(false);
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (event && Lists->Build(*event)) return;
  ToastManager::ShowTerm("Error_Connection");
  CloseWhenInFront();
}

// --- After the tournament ---

void TeamTournamentRewardsDialog::Describe(engine::Fields& fields) {
  EventRewardsDialog::Describe(fields);
  fields("Lists", Lists);
}

void TeamTournamentRewardsDialog::OnStart() {
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event) return;
  LoadingIndicator->SetActive(true);
  RefreshStatus(*event, [dialog = engine::Ref<TeamTournamentRewardsDialog>(this)](bool success) {
    if (dialog) dialog->OnCommandResponse(success);
  });
}

// Called when the final rankings are up to date, or when the request for them has failed. In the latter case,
// shows the latest known rankings, but the player can't claim a prize.
void TeamTournamentRewardsDialog::OnCommandResponse(bool success) {
  LoadingIndicator->SetActive(false);
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event || !Lists->Build(*event)) return CloseWithError();
  _isDialogReady = success && event->ArePrizesKnown();
  if (ShouldClaim()) ButtonText->SetTerm("Claim");
}

bool TeamTournamentRewardsDialog::ShouldClaim() const {
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  return Lists->UserReward() > 0 && event && event->ShouldShowClaimButton();
}

Rewards TeamTournamentRewardsDialog::Prizes() const {
  return {{InventoryItemType::Coins, Lists->UserReward()}};
}

void TeamTournamentRewardsDialog::RequestPrize(std::function<void(bool)> onResponse) {
  TeamTournamentEventManager& event = *GeneralEventManager::TeamTournament();
  const int rank = Lists->TeamRank();
  event.ClaimRewards(rank, [onResponse, id = event.EventId(), rank, members = event.RewardedMemberCount,
                            coins = Lists->UserReward()](bool success) {
    onResponse(success);
    if (success) SendClaimEvent(id, rank, members, coins);
  });
}

void TeamTournamentRewardsDialog::ContinueWithoutPrize() {
  TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event || !event->ShouldShowClaimButton()) return;
  event->ContinueRewards(Lists->TeamRank());
  SendClaimEvent(event->EventId(), Lists->TeamRank(), event->RewardedMemberCount, Lists->UserReward());
}

}  // namespace game
