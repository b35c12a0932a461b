#include "league/star_tournament_event_manager.h"

#include <algorithm>
#include <utility>

#include "backend/backend_caller.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/value.h"
#include "events/general_event_manager.h"
#include "events/notifications.h"
#include "league/st_commands.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const RegisterEventManager<StarTournamentEventManager> registered{GeneralEventManager::STAR_TOURNAMENT,
                                                                  KeyStarTournament};

constexpr EventReminder reminders[] = {{15, 3600, "NotifStarTournament1H"},
                                       {16, 0, "NotifStarTournamentEnd"}};

}  // namespace

StarTournamentEventManager* GeneralEventManager::StarTournament() {
  return Running<StarTournamentEventManager>(STAR_TOURNAMENT);
}

const TournamentEventManager::Kind StarTournamentEventManager::StarTournamentKind{
    GeneralEventManager::STAR_TOURNAMENT, KeyStarTournament, KeyTempStarTournament};

void StarTournamentEventManager::InsertTempEvents() { RestoreKeptEvent(StarTournamentKind); }

// Deletes the tournament if its prize was claimed. Otherwise, stores it until the player returns to this
// account.
void StarTournamentEventManager::ResetAfterLogout() {
  if (!IsClaimed()) return TournamentEventManager::ResetAfterLogout();
  LogManager::Debug(LogTags::Events, "StarTournament will remove claimed ({0}) event.", EventId());
  Reset();
}

bool StarTournamentEventManager::TryReset() {
  LogManager::Debug(LogTags::Events, "StarTournament try reset.");
  if (_status > StatusOpen) return false;
  Reset();
  return true;
}

std::span<const EventReminder> StarTournamentEventManager::Reminders() const { return reminders; }

bool StarTournamentEventManager::HasMinLevel() const {
  return LevelHelper::Instance()->GetHighestLevelUserWon() + 1 >= MinLevel();
}

bool StarTournamentEventManager::ShouldShowDisplayButton() const {
  return HasMinLevel() && (_status > StatusOpen || Duration() >= AnnouncementTime);
}

bool StarTournamentEventManager::ShouldShowAnnouncementPopup() const {
  return _isAnnouncementDue && Duration() > AnnouncementTime && HasMinLevel();
}

std::vector<RankedPlayer> StarTournamentEventManager::Ranking() const {
  const RankRewards rewards = GetRewards();
  std::vector<wire::StMemberInfo> members = Leaderboard;
  std::ranges::sort(members, {},
                    [](const auto& member) { return std::pair(-int64_t(member.starCount), member.userId); });
  std::vector<RankedPlayer> players;
  for (const wire::StMemberInfo& member : members) {
    const int rank = int(players.size()) + 1;
    players.push_back({member.nickname.value_or(""), member.userId == UserIdHelper::Instance()->UserId, rank,
                       member.starCount, rewards.ForRank(rank), member.teamId, member.teamName.value_or(""),
                       member.teamBadge.value_or("")});
  }
  return players;
}

void StarTournamentEventManager::UpdateFromBackend(const wire::StStatusResponseMessage& response) {
  _isThrottled = false;
  if (_groupId != response.groupId) {
    _status = StatusError;  // the player hasn't been reported as joined in this group yet
    Leaderboard.clear();
  }
  _groupId = response.groupId;
  const int status = ReconcileStatus(response);
  // `_status` is still the state before this response: the first response that reports the player as joined
  // makes the ranking due, and only later responses make the prize due.
  if (status == StatusJoined) {
    if (_status <= StatusOpen) _isInfoDue = true;
    if (_status == StatusJoined && Duration() == 0) _isClaimDue = true;
  }
  _status = status;
  _rank = response.rank;
  if (!response.members.empty()) Leaderboard = response.members;
  if (Leaderboard.empty()) _isInfoDue = false;
  PersistState();
}

// Returns the player's state according to a response. A player without a group counts as not having joined.
// If the prize was paid but the server doesn't know that, sends the claim again.
int StarTournamentEventManager::ReconcileStatus(const wire::StStatusResponseMessage& response) const {
  if (response.status < StatusJoined || response.groupId == 0)
    return std::min<int>(response.status, StatusOpen);
  const bool isClaimed = Claim().IsClaimed(EventId(), response.status == StatusOver);
  if (isClaimed && response.status == StatusJoined) BackendCaller::Send<StClaimCommand>(response.groupId);
  return isClaimed ? StatusOver : StatusJoined;
}

// --- End of the tournament ---

void StarTournamentEventManager::ClaimRewards(std::function<void(bool)> onClaimed) {
  BackendCaller::Send<StClaimCommand>(_groupId, StartClaim(std::move(onClaimed)));
}

void StarTournamentEventManager::ContinueRewards() {
  BackendCaller::Send<StClaimCommand>(_groupId);
  EndWithoutPrize();
  WasJustClaimed = false;  // there was no prize
}

void StarTournamentEventManager::UpdateStateAsClaimed() {
  _status = StatusOver;
  WasJustClaimed = DidShowInfoPopupAutomatically = true;
  PersistState();
}

}  // namespace game
