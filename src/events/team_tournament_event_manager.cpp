#include "events/team_tournament_event_manager.h"

#include <algorithm>
#include <utility>

#include "backend/backend_caller.h"
#include "data/fast_properties_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/value.h"
#include "events/general_event_manager.h"
#include "events/notifications.h"
#include "events/team_tournament_commands.h"
#include "league/rank_rewards.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const RegisterEventManager<TeamTournamentEventManager> registered{GeneralEventManager::TEAM_TOURNAMENT,
                                                                  KeyTeamTournament};

constexpr int64_t RefreshSeconds = 10;
constexpr int MaxUserRewardLimit = 100;  // a higher userRewardLimit is invalid

constexpr EventReminder reminders[] = {{19, 86400, "NotifTeamTournament24H"},
                                       {20, 3600, "NotifTeamTournament1H"},
                                       {21, 0, "NotifTeamTournamentEnd"}};

int64_t Now() { return engine::Clock::Current().UtcSeconds(); }

bool HasMinLevel() {
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= TeamTournamentEventManager::MinLevel;
}

TeamTournamentConfig ReadConfig(const engine::Value& written) {
  TeamTournamentConfig config;
  const engine::Value& rewards = written["rewards"];
  for (const engine::Value& row : rewards.Items()) {
    int coins = 0;
    engine::ReadField(row, coins);
    config.rewards.push_back(RankRewards::IsValidPrize({InventoryItemType::Coins, coins}) ? coins : 0);
  }
  // An empty list is valid: then there are no prizes.
  const bool areAllInvalid = !config.rewards.empty() && std::ranges::max(config.rewards) == 0;
  if (!rewards.IsList() || areAllInvalid) throw engine::ValueError("no valid rewards");
  if (const engine::Value* limit = written.Find("userRewardLimit")) {
    const bool isValid =
        engine::ReadField(*limit, config.userRewardLimit) && config.userRewardLimit <= MaxUserRewardLimit;
    if (!isValid) throw engine::ValueError("invalid userRewardLimit");
  }
  config.IsValid = true;
  return config;
}

}  // namespace

TeamTournamentEventManager* GeneralEventManager::TeamTournament() {
  return Running<TeamTournamentEventManager>(TEAM_TOURNAMENT);
}

const TournamentEventManager::Kind TeamTournamentEventManager::TeamTournamentKind{
    GeneralEventManager::TEAM_TOURNAMENT, KeyTeamTournament, KeyTempTeamTournament};

// Resets the tournament, unless the map still shows it or there may be a prize to claim.
bool TeamTournamentEventManager::TryReset() {
  LogManager::Debug(LogTags::Events, "TeamTournament try reset.");
  // Below the minimum level, only the stored state counts: if it says that the player has joined, their
  // levels still have to arrive from the server.
  const bool isStillNeeded =
      HasMinLevel() ? ShouldShowDisplayButton() || MayHaveJoinedUnnoticed() : IsWaitingForClaim();
  if (isStillNeeded) return false;
  EventDataHelper::Instance()->RemoveEvent(EventId());  // so that it doesn't become active again
  Reset();
  return true;
}

std::span<const EventReminder> TeamTournamentEventManager::Reminders() const { return reminders; }

TeamTournamentConfig TeamTournamentEventManager::Config() const {
  if (_event.Data.empty()) return {.IsValid = true};  // the tournament has no prizes
  try {
    return ReadConfig(engine::Value::Parse(_event.Data));
  } catch (const engine::ValueError& error) {
    LogManager::Warning(LogTags::Events, "Error parsing TeamTournament Rewards Error:{0}", error.what());
    return {};
  }
}

// --- State ---

bool TeamTournamentEventManager::IsWaitingForClaim() const {
  return (_status == StatusJoined || _status == StatusOver) && _extraTime <= 0;
}

bool TeamTournamentEventManager::MayHaveJoinedUnnoticed() const {
  return _status <= StatusOpen && !_hasFinalState && !IsUserDisabled() &&
         UserIdHelper::Instance()->TeamId() != 0;
}

bool TeamTournamentEventManager::IsInExtraTime() const {
  return Now() < _extraTime && _extraTime - Now() <= AdditionalExtraTime;
}

bool TeamTournamentEventManager::ShouldShowDisplayButton() const {
  if (!HasMinLevel()) return false;
  const bool isPlaying = _status >= StatusJoined && FastPropertiesHelper::Instance()->IsInSocialTeam();
  if (IsUserDisabled() && !isPlaying) return false;
  const bool canJoin = _status <= StatusOpen && Duration() > AnnouncementTime;
  return canJoin || IsWaitingForClaim() || IsInExtraTime();
}

bool TeamTournamentEventManager::ShouldShowClaimButton() const {
  return _status == StatusOver && _extraTime == 0 && ShouldShowDisplayButton();
}

// --- Updates from the server ---

bool TeamTournamentEventManager::ShouldUpdateFromBackend() const {
  const bool should = Now() - _lastUpdatedTimeFromBackend > RefreshSeconds;
  LogManager::Debug(LogTags::Events, should ? "TeamTournament data needs to be updated from backend."
                                            : "TeamTournament data is up to date.");
  return should;
}

void TeamTournamentEventManager::UpdateFromBackend(const wire::TtStatusResponseMessage& response) {
  _isThrottled = false;
  _lastUpdatedTimeFromBackend = Now();
  const bool isClaimed = Claim().IsClaimed(EventId(), response.claimed == 1);
  UpdateDueDialogs(response, isClaimed);
  _groupId = response.groupId;
  _status = response.status;
  _disabled = response.disabled;
  if (_status > StatusOpen) UpdateJoinedTournament(response, isClaimed);
  PersistState();  // if the disk is full, this fails, and the game continues to wait for the final state
  _hasFinalState = Duration() == 0;  // after the end, no team can join any more
}

// Decides which dialog the map opens by itself: the ranking if the response says that the team has been put
// into a new group, and none if the player is excluded. Called before the stored state changes.
void TeamTournamentEventManager::UpdateDueDialogs(const wire::TtStatusResponseMessage& response,
                                                  bool isClaimed) {
  const bool isExcluded = response.disabled == 1;
  const bool isNewGroup = _status <= StatusOpen || (_groupId != 0 && _groupId != response.groupId);
  const bool hasRanking = response.status == StatusJoined || (response.status == StatusOver && !isClaimed);
  _isInfoDue = isNewGroup && hasRanking && !isExcluded;
  if (_isInfoDue || isExcluded) _isAnnouncementDue = false;
}

void TeamTournamentEventManager::UpdateJoinedTournament(const wire::TtStatusResponseMessage& response,
                                                        bool isClaimed) {
  Leaderboard = response.teams;
  std::ranges::sort(Leaderboard, {},
                    [](const auto& team) { return std::pair(-int64_t(team.starCount), team.teamId); });
  MyTeam = response.members;
  const int minDivisor = Config().userRewardLimit;
  RewardedMemberCount = std::max(response.count, minDivisor);
  if (response.teamId == 0 || Leaderboard.empty() || MyTeam.empty()) _isInfoDue = false;
  UpdateExtraTime(isClaimed);
  if (isClaimed && response.claimed == 0 && _status == StatusOver)
    BackendCaller::Send<TtClaimCommand>(EventId(), RankOf(response.teamId));  // the first claim got lost
  UpdateTeam(response.teamId);
}

// The extra time, in which the map still shows the result, starts when the prize has been claimed. If the
// player is excluded from the prize, it starts when the tournament is over.
void TeamTournamentEventManager::UpdateExtraTime(bool isClaimed) {
  const bool canStillClaim = !isClaimed && !IsUserDisabled();
  if (canStillClaim)
    _extraTime = 0;
  else if (_extraTime == 0 && (isClaimed || _status == StatusOver))
    StartExtraTime();
}

int TeamTournamentEventManager::RankOf(int64_t teamId) const {
  return int(std::ranges::find(Leaderboard, teamId, &wire::TtTeamInfo::teamId) - Leaderboard.begin()) + 1;
}

// Corrects the player's team if the server reports a different one.
void TeamTournamentEventManager::UpdateTeam(int64_t teamId) {
  UserIdHelper& user = *UserIdHelper::Instance();
  if (teamId == 0) {
    user.UpdateUserTeam(0, "", 0);
    _status = _groupId = _extraTime = 0;
    return;
  }
  const auto team = std::ranges::find(Leaderboard, teamId, &wire::TtTeamInfo::teamId);
  if (team == Leaderboard.end()) return;  // the team's name is unknown
  const int members = int(MyTeam.size());
  const bool isUpToDate = user.TeamId() == teamId && user.TeamMemberCount() == members;
  if (!isUpToDate) user.UpdateUserTeam(teamId, team->teamName.value_or(""), members);
}

// --- Claiming the prize, and leaving the team ---

void TeamTournamentEventManager::StartExtraTime() { _extraTime = Now() + AdditionalExtraTime; }

void TeamTournamentEventManager::UpdateStateAsClaimed() {
  DidShowInfoPopupAutomatically = true;
  StartExtraTime();
  PersistState();
}

void TeamTournamentEventManager::ClaimRewards(int rank, std::function<void(bool)> onClaimed) {
  BackendCaller::Send<TtClaimCommand>(EventId(), rank, StartClaim(std::move(onClaimed)));
}

void TeamTournamentEventManager::ContinueRewards(int rank) {
  BackendCaller::Send<TtClaimCommand>(EventId(), rank);
  EndWithoutPrize();
}

void TeamTournamentEventManager::LeaveTeam(bool disable) {
  _status = _groupId = _extraTime = 0;
  if (disable) _disabled = 1;
  PersistState();
}

void TeamTournamentEventManager::InsertTempEvents() { RestoreKeptEvent(TeamTournamentKind); }

}  // namespace game
