#include "events/team_chest_event_manager.h"

#include <algorithm>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/progress_commands.h"
#include "board/level_outcome.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "events/event_state.h"
#include "events/general_event_manager.h"
#include "events/notifications.h"
#include "events/prize_claim.h"
#include "events/team_chest_commands.h"
#include "league/champions_league_helper.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const RegisterEventManager<TeamChestEventManager> registered{GeneralEventManager::TEAM_CHEST,
                                                             KeyTeamChestDisplayStatus};
const LevelListener winListener{LevelStep::FillTeamChest, [](const LevelOutcome& outcome) {
                                  TeamChestEventManager* event = GeneralEventManager::TeamChest();
                                  if (event && !outcome.IsTest) event->LevelWin(outcome.Stars);
                                }};

constexpr int64_t Day = 86400;
constexpr int64_t OpenSeconds = 3 * Day;  // a full chest can be opened for this long after the event

constexpr EventReminder reminders[] = {{14, 3600, "NotifTeamChest1H"}};

int64_t Now() { return engine::Clock::Current().UtcSeconds(); }
int64_t User() { return UserIdHelper::Instance()->UserId; }
bool IsInTeam() { return FastPropertiesHelper::Instance()->IsInSocialTeam(); }
int HighestLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }

// Returns the state to show to the player. ChestStatusClaimed means that they have opened a chest in this
// event, perhaps another team's, so this one counts as finished once it is full. The other values of
// ChestStatus have the same numbers as in DisplayState.
int DisplayStateOf(const wire::TcStatusResponseMessage& reply) {
  if (reply.status != TeamChestEventManager::ChestStatusClaimed) return reply.status;
  const bool isFull = reply.progress >= reply.target;
  return isFull ? TeamChestEventManager::DisplayStatusFinished : TeamChestEventManager::DisplayStatusOpen;
}

}  // namespace

TeamChestEventManager* GeneralEventManager::TeamChest() {
  return HighestLevel() < TeamChestEventManager::MinLevel ? nullptr
                                                          : Running<TeamChestEventManager>(TEAM_CHEST);
}

TeamChestEventManager::TeamChestEventManager() {
  UserIdHelper::Instance()->NickNameChanged.Subscribe(
      *this, [] { TeamChestDao::Instance()->UpdateNickName(User(), UserIdHelper::Instance()->NickName()); });
}

bool TeamChestEventManager::ShouldStayActive() const { return Duration() > 0 || MayStillBeOpened(); }

// Whether the player may still be able to open the chest. Trusts only the server's final state, because team
// members may have filled the chest in the meantime, and the device's clock may be wrong.
bool TeamChestEventManager::MayStillBeOpened() const {
  return IsInTeam() && !PrizeClaim(_userKey).IsPaid(EventId()) &&
         (_displayState == DisplayStatusSucceed || !_hasFinalState);
}

bool TeamChestEventManager::IsParticipating() const {
  return _displayState == DisplayStatusOpen && IsInTeam() && HighestLevel() >= MinLevel;
}

std::span<const EventReminder> TeamChestEventManager::Reminders() const { return reminders; }

int64_t TeamChestEventManager::ExtendedDuration() const {
  return std::max<int64_t>(0, _visibleUntil - Now());
}

std::optional<TeamChestEntity> TeamChestEventManager::ChestEntity() const {
  return TeamChestDao::Instance()->GetTeamChestEntity(EventId());
}

std::vector<TeamChestEntity> TeamChestEventManager::ChestMembers() const {
  return TeamChestDao::Instance()->GetTeamChestMembers(EventId());
}

// --- New and stored events ---

void TeamChestEventManager::ProcessData(const EventEntity& event) {
  _event = event;
  _userKey = UserKey(KeyTeamChestDisplayStatus);
  LogManager::Debug(LogTags::Events, "TeamChestEventManager processed event for id={0}", EventId());
  LoadState();
  LoadChestInfo();
}

// Restores the stored state. Also decides whether the dialog opens by itself: it does so for a new event, and
// when the player reaches the minimum level.
void TeamChestEventManager::LoadState() {
  // Below the minimum level, the dialog stays due until the player reaches that level. A dialog that is
  // still due also stays due if the event's data changes.
  if (HighestLevel() < MinLevel) ShouldShowInfoPopupAutomatically = true;
  const EventState stored = ReadEventState(_userKey, 3);
  if (RestoreState(stored)) return PersistState(_displayState);
  if (!IsOver() && !stored.IsDamaged) ShouldShowInfoPopupAutomatically = true;
  ClaimRewardsSynced();  // a claim from the last event no longer matters
  PersistState(DisplayStatusOpen);
}

// Returns false if nothing is stored for this event.
bool TeamChestEventManager::RestoreState(const EventState& stored) {
  if (!stored.BelongsTo(EventId())) return false;
  _displayState = int(stored.Numbers[1]);
  _visibleUntil = stored.Numbers[2];
  return true;
}

void TeamChestEventManager::ReloadState() { RestoreState(ReadEventState(_userKey, 3)); }

// Restores the chest's data from a stored string in the format "target:leader:badge".
void TeamChestEventManager::LoadChestInfo() {
  const std::string text = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyTeamChestInfo).value_or("");
  const size_t firstColon = text.find(':'), secondColon = text.find(':', firstColon + 1);
  const bool isValid = firstColon != text.npos && secondColon != text.npos;
  const size_t leaderStart = firstColon + 1, badgeStart = secondColon + 1;
  ChestTarget = isValid ? NumberOrZero(text.substr(0, firstColon)) : 0;
  TeamLeader = isValid ? NumberOrZero<int64_t>(text.substr(leaderStart, secondColon - leaderStart)) : 0;
  TeamBadge = isValid ? text.substr(badgeStart) : "";
}

// --- State shown to the player ---

void TeamChestEventManager::PersistState(int state) {
  const int oldState = std::exchange(_displayState, state);
  const bool isFinished = state == DisplayStatusFinished;
  _visibleUntil = isFinished ? EndOfFinishedChest(oldState) : _event.EndTime + OpenSeconds;
  WriteState();
  // Waits until the state is stored, because updating the icons may end the event.
  if (oldState != state) DatabaseManager::Instance()->AfterCommit(UpdateMapIcons);
}

void TeamChestEventManager::WriteState() {
  const std::string text = WriteEventState(_userKey, {EventId(), _displayState, _visibleUntil});
  LogManager::Debug(LogTags::Events, "TeamChestEventManager is persist as {0} for key {1}.", text, _userKey);
}

// Returns the time at which a finished chest disappears from the map: a day after it was finished, but no
// earlier than the end of the event and no later than a day after the end.
int64_t TeamChestEventManager::EndOfFinishedChest(int oldState) const {
  const int64_t end = _event.EndTime;
  if (!IsInTeam() || end - Now() > Day) return end;
  const bool isSet = oldState == DisplayStatusFinished && _visibleUntil > end && _visibleUntil < end + Day;
  return isSet ? _visibleUntil : std::min(Now(), end) + Day;
}

// If the player has opened another team's chest, this one also counts as opened.
void TeamChestEventManager::PersistTeamChestInfo(wire::TcStatusResponseMessage reply) {
  if (!reply.teamInfo || reply.status == ChestStatusError) return OnUnknownToBackend();
  if (reply.eventId != EventId()) return OnRefusedByBackend();
  // The player has opened this team's chest, but the server may not know that yet.
  if (reply.teamInfo->id == ClaimedTeamId()) return;
  if (reply.status == ChestStatusSucceed && PrizeClaim(_userKey).IsPaid(EventId()))
    reply.status = ChestStatusClaimed;
  ChestTarget = reply.target;
  TeamLeader = reply.teamInfo->manager;
  TeamBadge = reply.teamInfo->badge.value_or("");
  Transaction changes(*DatabaseManager::Instance());
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(
      KeyTeamChestInfo, engine::Format("{0}:{1}:{2}", ChestTarget, TeamLeader, TeamBadge));
  TeamChestDao::Instance()->UpdateAllFromBackend(reply);
  if (const int state = DisplayStateOf(reply); state != _displayState) PersistState(state);
  changes.Commit();  // if the disk is full, this fails, and the game continues to wait for the final state
  // If the server still reports ChestStatusOpen after the event, the result isn't known yet. The game waits
  // for it for a day.
  const bool isOver = Duration() == 0;
  _hasFinalState = isOver && (reply.status != ChestStatusOpen || StartOrCheckDayTimeout(UnknownSinceKey()));
  if (reply.status == ChestStatusFailed) SendAnalyticsEvent({});
}

// Called when the server doesn't know the chest. If the event is over, stops waiting for the server to send a
// newer state of the chest. If the chest is full, the player can still open it for a few days after the
// event. Once that time is over, this function marks the chest as finished.
void TeamChestEventManager::OnUnknownToBackend() {
  _hasFinalState = Duration() == 0;
  if (_displayState == DisplayStatusSucceed && ExtendedDuration() == 0) PersistState(DisplayStatusFinished);
}

void TeamChestEventManager::OnRefusedByBackend() {
  if (Duration() == 0 && StartOrCheckDayTimeout(UnknownSinceKey())) OnUnknownToBackend();
}

void TeamChestEventManager::LevelWin(int stars) {
  if (IsParticipating()) TeamChestDao::Instance()->IncrementUserStarCount(User(), EventId(), stars);
}

// --- Opening the chest ---

// Doesn't give the rewards to the player: TavoChestDialog::Grant does, in the same transaction.
void TeamChestEventManager::ClaimRewards(const Rewards& rewards) {
  const int64_t team = UserIdHelper::Instance()->TeamId();
  Transaction changes(*DatabaseManager::Instance());
  TeamChestDao::Instance()->UpdateUserStatus(User(), UserClaimed);
  PersistState(DisplayStatusFinished);
  SendAnalyticsEvent(rewards);
  PrizeClaim(_userKey).MarkPaid(EventId());
  // Kept until the server has confirmed the claim (ClaimedTeamId).
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyTeamChestInfo, engine::ToText(team),
                                                                false);
  changes.Commit();
  UserIdHelper::Instance()->PushTagChanged(Constants::PushTcClaimedTag, engine::ToText(EventId()));
  CommandList commands;
  commands.Add<SyncInventoryCommand>();
  commands.Add<TcClaimCommand>(team, EventId());
  BackendCaller::Send(std::move(commands));
}

// Ignores the record of an earlier event, which still exists if the disk was full when this event started. If
// no event is active, the record is valid: opening a chest more than a day after the event ends the event.
int64_t TeamChestEventManager::ClaimedTeamId() {
  const auto* event = static_cast<const TeamChestEventManager*>(
      GeneralEventManager::Instance()->Find(GeneralEventManager::TEAM_CHEST));
  if (event && !PrizeClaim(event->_userKey).IsPaid(event->EventId())) return 0;
  return NumberOrZero<int64_t>(SimpleSyncPropertiesDAO::Instance()->FindValueByKey(KeyTeamChestInfo));
}

void TeamChestEventManager::ClaimRewardsSynced() {
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyTeamChestInfo);
}

// Reports the result of the event to analytics, once per event: the contents of the chest, or that it wasn't
// filled.
void TeamChestEventManager::SendAnalyticsEvent(const std::optional<Rewards>& rewards) const {
  OnceDataHelper& once = *OnceDataHelper::Instance();
  const int eventId = int(EventId());
  if (once.FindValue(KeyTeamChestInfo) == eventId) return;
  const auto chest = ChestEntity();
  const int target = chest ? ChestTarget : 0, progress = chest ? chest->CurrentStarCount : 0;
  const bool isFull = progress >= target;
  if (isFull && !rewards) return;  // reported when the player opens the chest
  EventSender::SendTeamChestEvent(UserIdHelper::Instance()->TeamId(), EventId(), progress, target, rewards);
  once.SetValue(KeyTeamChestInfo, eventId);
}

// --- End of the event, and leaving the team ---

// Resets the event if the player has no team, or if the map no longer shows the chest and the player can't
// open it any more. Otherwise, a chest that wasn't filled in time becomes finished.
bool TeamChestEventManager::TryReset() {
  if (!IsInTeam() || (Now() >= _visibleUntil && !MayStillBeOpened())) {
    Reset();
    return true;
  }
  if (_displayState == DisplayStatusOpen) {
    _displayState = DisplayStatusFinished;
    WriteState();
    UpdateMapIcons();
  }
  return false;
}

void TeamChestEventManager::LeaveTeam() {
  TeamChestDao::Instance()->RemoveAll();
  if (!IsOver()) return PersistState(DisplayStatusOpen);
  GeneralEventManager::Instance()->ResetAndRemoveEvent(GeneralEventManager::TEAM_CHEST, EventId());
  UpdateMapIcons();
}

void TeamChestEventManager::Reset() {
  LogManager::Debug(LogTags::Events, "TeamChestEventManager is reset.");
  SimpleDbPropertyDao::Instance()->DeleteByKey(_userKey);
  ClearTeam();
  if (ChampionsLeagueHelper::IsInChampionsLeague()) ChampionsLeagueHelper::Instance()->ResetTotalStarCount();
}

void TeamChestEventManager::ResetAfterLogout() {
  LogManager::Debug(LogTags::Events, "TeamChestEventManager is reset after logout.");
  ClearTeam();
  ClaimRewardsSynced();
}

std::string TeamChestEventManager::UnknownSinceKey() const {
  return std::string(KeyTournamentUnknownSince) + _userKey;
}

void TeamChestEventManager::ClearTeam() {
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyTeamChestInfo);
  SimpleDbPropertyDao::Instance()->DeleteByKey(UnknownSinceKey());
  TeamChestDao::Instance()->RemoveAll();
}

}  // namespace game
