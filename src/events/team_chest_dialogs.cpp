#include "events/team_chest_dialogs.h"

#include <algorithm>
#include <utility>

#include "data/chest_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/tavo_chest_item.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "events/general_event_manager.h"
#include "events/team_chest_event_manager.h"
#include "map/map_manager.h"
#include "social/badges.h"
#include "social/social_helper.h"
#include "ui/countdown.h"
#include "ui/dialog_manager.h"
#include "ui/player_row.h"
#include "ui/sprite_button_listener.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

using Manager = TeamChestEventManager;

const engine::Register<TeamChestEntry> registeredEntry{"TeamChestEntry"};
const engine::Register<TeamChestInfoDialog> registeredInfo{"TeamChestInfoDialog"};
const engine::Register<TeamChestDialog> registeredChest{"TeamChestDialog"};
const engine::Register<TeamChestJoinTeamDialog> registeredJoin{"TeamChestJoinTeamDialog"};

constexpr float RowHeight = 1.4f, FirstRowOffset = 0.8f, BottomPadding = 0.2f, RowScale = 0.85f;
constexpr int PooledRowCount = 15;      // number of rows that exist at a time
constexpr float RemovalDistance = 3;    // how far a row scrolls out of view before it is removed
constexpr float FullTextPercent = 112;  // text size when the chest is full
constexpr float LoadingDelay = 0.35f, CountSeconds = 2;
// The filled part of the bar: its centre and width when the chest is empty, and how much both increase until
// it is full.
constexpr float BarStart = -1.554f, BarTravel = 2.331f, MinBarLength = 0.411f, BarGrowth = 4.676f;
constexpr engine::Vec3 ToastPosition{0, 5.65f, 0};
constexpr engine::Color GreyNameColor{125 / 255.0f, 95 / 255.0f, 68 / 255.0f, 1};
constexpr float SecondRewardDelay = 1.2f, NextRewardDelay = 0.55f;  // seconds before the card comes out

// Returns whether the chest is still being filled, is full, or wasn't filled in time. ChestStatusClaimed only
// means that the player has opened a chest in this event, perhaps in another team. In that case, the result
// depends on the stars and the time left.
int StatusOf(const TeamChestEntity& chest, const Manager& event) {
  if (chest.Status != Manager::ChestStatusClaimed) return chest.Status;
  if (chest.CurrentStarCount >= event.ChestTarget) return Manager::ChestStatusSucceed;
  return event.Duration() > 0 ? Manager::ChestStatusOpen : Manager::ChestStatusFailed;
}

// Returns the player's UserStatus: whether they can open the chest, have opened it, or have no share in it.
int OwnStatus(const std::vector<TeamChestEntity>& members) {
  const auto own = std::ranges::find(members, UserIdHelper::Instance()->UserId, &TeamChestEntity::UserId);
  return own == members.end() ? Manager::UserDismissed : own->Status;
}

}  // namespace

// --- Row for a team member ---

void TeamChestEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("StarCountText", StarCountText);
}

void TeamChestEntry::SetContent(const TeamChestEntryData& data) {
  Row->ShowName(data.NickName, data.IsCurrentUser, data.IsLeader);
  Row->ShowRank(data.Rank);
  StarCountText->SetText(std::to_string(data.StarCount));
}

// --- Progress ---

void TeamChestInfoDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("ScrollController", ScrollController);
  fields("EntryTemplate", EntryTemplate);
  fields("LoadingIndicator", LoadingIndicator);
  fields("TeamBadge", TeamBadge);
  fields("StarBar", StarBar);
  fields("TeamName", TeamName);
  fields("StateText", StateText);
  fields("StarCount", StarCount);
  fields("TeamInfoContainer", TeamInfoContainer);
  fields("UnlockedContainer", UnlockedContainer);
  fields("GreyParts", GreyParts);
  fields("Countdown", Countdown);
  fields.Action("OnTeamChestProgress", [this] { OnTeamChestProgress(); });
  fields.Action("ClaimTeamChest", [this] { ClaimTeamChest(); });
}

// How the dialog shows the chest.
struct TeamChestInfoDialog::State {
  const char* Text;
  const char* TapText = nullptr;  // appears after a tap on the chest
  bool CanClaim = false, IsGrey = false;
};

TeamChestInfoDialog::State TeamChestInfoDialog::FindState(const Manager& event) const {
  const TeamChestEntity chest = *event.ChestEntity();
  const bool claimed = _userStatus == Manager::UserClaimed || chest.Status == Manager::ChestStatusClaimed;
  switch (StatusOf(chest, event)) {
    case Manager::ChestStatusFailed:
      return {.Text = "TeamChestInfoFailed",
              .TapText = claimed ? "TeamChestInfoClaimed2" : "TeamChestInfoFailed"};
    case Manager::ChestStatusSucceed:
      if (claimed) return {.Text = "TeamChestInfoSucceed", .TapText = "TeamChestInfoClaimed1"};
      if (_userStatus == Manager::UserNotClaimed) return {.Text = "TeamChestInfoSucceed", .CanClaim = true};
      return {.Text = "TeamChestInfoCompleted", .TapText = "TeamChestInfoCompleted"};
    case Manager::ChestStatusOpen:
      if (claimed)
        return {.Text = "TeamChestInfoClaimed2", .TapText = "TeamChestInfoClaimed2", .IsGrey = true};
      return {.Text = "TeamChestInfoCollect", .TapText = "TeamChestButtonCollect"};
    default:
      return {.Text = "TeamChestInfoCollect"};
  }
}

void TeamChestInfoDialog::OnStart() {
  Manager* event = GeneralEventManager::TeamChest();
  const auto chest = event ? event->ChestEntity() : std::nullopt;
  if (!chest) return Close();
  event->ShouldShowInfoPopupAutomatically = false;  // the player may have tapped the icon
  _eventId = event->EventId();
  _target = event->ChestTarget;
  _stars = chest->CurrentStarCount;
  _shownStars = std::min(chest->LastStarCount, _stars);
  TeamName->SetPlain(chest->NickName);
  if (const SocialHelper* hub = SocialHelper::Instance(); hub && hub->BadgesDictionary)
    TeamBadge->Picture = hub->BadgesDictionary->GetBadge(event->TeamBadge);
  const std::vector<TeamChestEntity> members = event->ChestMembers();
  _userStatus = OwnStatus(members);
  ShowMembers(members, event->TeamLeader);
  ShowStars(float(_shownStars));
  ShowState(FindState(*event), _target);
  const bool isRunning = StatusOf(*chest, *event) == Manager::ChestStatusOpen;
  Countdown->Start(isRunning ? event->Duration() : 0);
}

// Called only once, so it doesn't have to undo the look of another state.
void TeamChestInfoDialog::ShowState(const State& state, int target) {
  _tapText = state.TapText;
  StateText->SetText(engine::Format(engine::Term(state.Text), target));
  TeamInfoContainer->SetActive(!state.CanClaim);
  UnlockedContainer->SetActive(state.CanClaim);
  if (state.CanClaim) StateText->Percent = FullTextPercent;
  if (!state.IsGrey) return;
  for (const auto& part : GreyParts) part->Picture = part->Picture.Grey();
  TeamName->Color = GreyNameColor;
}

// Fills the list a moment later, so that the dialog opens smoothly.
void TeamChestInfoDialog::ShowMembers(const std::vector<TeamChestEntity>& members, int64_t leaderId) {
  std::vector<TeamChestEntryData> rows;
  for (const TeamChestEntity& member : members)
    rows.push_back({int(rows.size()) + 1, member.NickName, member.CurrentStarCount, member.UserId == leaderId,
                    member.UserId == UserIdHelper::Instance()->UserId});
  _members = std::make_unique<decltype(_members)::element_type>(*ScrollController, *EntryTemplate,
                                                                PooledRowCount, RowScale);
  _members->SetScrollParameters(PooledRowCount, RowHeight, FirstRowOffset, RemovalDistance);
  LoadingIndicator->SetActive(true);
  engine::CallLater(*this, LoadingDelay, [this, rows = std::move(rows)] {
    LoadingIndicator->SetActive(false);
    ScrollController->SetContentSize(float(rows.size()) * RowHeight + BottomPadding, false);
    _members->UpdateDataProvider(rows);
  });
}

// If the chest has received stars since the dialog was last open, animates the bar and the number of stars up
// to the new total.
void TeamChestInfoDialog::PlayedIn() {
  if (_shownStars >= _stars) return;
  const int from = std::exchange(_shownStars, _stars);
  engine::Animate(
      this, [from] { return float(from); }, [this](float count) { ShowStars(count); }, float(_stars),
      CountSeconds)
      .SetEase(engine::Ease::OutQuart);
  TeamChestDao::Instance()->UpdateLastStarCountsWithCurrentOnes();  // the new stars count as shown
}

void TeamChestInfoDialog::ShowStars(float count) {
  const float target = float(std::max(1, _target)), part = std::clamp(count / target, 0.0f, 1.0f);
  StarBar->Host().SetPosition({BarStart + BarTravel * part, StarBar->Host().Position().y, 0});
  StarBar->Size.x = MinBarLength + BarGrowth * part;
  StarCount->SetText(engine::Format("{0} / {1}", std::min(int(count), _target), _target));
}

void TeamChestInfoDialog::OnTeamChestProgress() const {
  if (_tapText) ToastManager::ShowTerm(_tapText, ToastPosition);
}

// Opens the chest. If the player has opened it on another phone since this dialog appeared, or the next chest
// has replaced it, only closes the dialog.
void TeamChestInfoDialog::ClaimTeamChest() {
  const Manager* event = GeneralEventManager::TeamChest();
  if (event && event->EventId() == _eventId && event->ChestEntity()) {
    _userStatus = OwnStatus(event->ChestMembers());
    _shouldOpenChest = FindState(*event).CanClaim;
  }
  Close();
}

void TeamChestInfoDialog::OnDialogClosed() {
  const auto onComplete = _shouldOpenChest ? TakeCallback() : nullptr;
  OnCloseCallbackDialog::OnDialogClosed();
  if (!_shouldOpenChest) return;
  auto* chest = DialogManager::Instance()->ShowDialog<TeamChestDialog>("TeamChestDialog");
  chest->PrepareDialog(_eventId, onComplete, _shouldBlockTaps);
}

// --- The opened chest ---

void TeamChestDialog::PrepareDialog(int64_t eventId, std::function<void()> onComplete, bool shouldBlockTaps) {
  _eventId = eventId;
  OnCoinsLanded = std::move(onComplete);
  _shouldBlockTaps = shouldBlockTaps;
}

Rewards TeamChestDialog::PrepareRewards() const { return ChestHelper::Instance()->GetTeamChestRewards(); }

// If the next event has started while the chest was being opened, that event's chest stays closed.
void TeamChestDialog::ExecuteOpenChest(const Rewards& rewards) {
  Manager* event = GeneralEventManager::TeamChest();
  if (event && event->EventId() == _eventId) event->ClaimRewards(rewards);
}

// Shows the first card at once, and each further one after a pause. Returns null, because no caller needs the
// card, and it may not exist yet.
TavoChestItem* TeamChestDialog::ShowNextReward(int index) {
  if (index == 0) {
    ShowAndCount(index);
    return nullptr;
  }
  const float delay = index == 1 ? SecondRewardDelay : NextRewardDelay;
  engine::CallLater(*this, delay, [this, index] { ShowAndCount(index); });
  return nullptr;
}

void TeamChestDialog::ShowAndCount(int index) {
  if (TavoChestItem* card = TavoChestDialog::ShowNextReward(index)) card->PlayCountAnimation();
}

void TeamChestDialog::OnDialogClosed() {
  if (_shouldBlockTaps) OnCoinsLanded = SpriteButtonListener::BlockClicksUntil(std::move(OnCoinsLanded));
  TavoChestDialog::OnDialogClosed();
}

// --- Invitation for players without a team ---

void TeamChestJoinTeamDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields.Action("JoinClicked", [this] { JoinClicked(); });
}

// Switches to the teams page before closing the dialog. Otherwise the map would be visible and would open its
// next dialog.
void TeamChestJoinTeamDialog::JoinClicked() {
  if (MapManager* map = MapManager::Instance()) map->OpenTeams();
  Close();
}

}  // namespace game
