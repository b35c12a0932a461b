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

TtConfig ReadConfig(const engine::Value& written) {
  TtConfig config;
  const engine::Value& rewards = written["rewards"];
  for (const engine::Value& row : rewards.Items()) {
    int coins = 0;
    engine::ReadField(row, coins);
    config.rewards.push_back(RankRewards::IsValidPrize({InventoryItemType::Coins, coins}) ? coins : 0);
  }
  const bool hasPrizes = config.rewards.empty() || std::ranges::max(config.rewards) > 0;
  if (!rewards.IsList() || !hasPrizes) throw engine::ValueError("no valid rewards");
  const engine::Value* limit = written.Find("userRewardLimit");
  if (limit &&
      !(engine::ReadField(*limit, config.userRewardLimit) && config.userRewardLimit <= MaxUserRewardLimit))
    throw engine::ValueError("invalid userRewardLimit");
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
  if (HasMinLevel() ? ShouldShowDisplayButton() || MayHaveJoinedUnnoticed() : IsWaitingForClaim())
    return false;
  EventDataHelper::Instance()->RemoveEvent(EventId());  // so that it doesn't become active again
  Reset();
  return true;
}

std::span<const EventReminder> TeamTournamentEventManager::Reminders() const { return reminders; }

TtConfig TeamTournamentEventManager::Config() const {
  if (_event.Data.empty()) return {.IsValid = true};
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
  _isThrottled = _isInfoDue = false;
  _hasFinalState = Duration() == 0;
  _lastUpdatedTimeFromBackend = Now();
  const bool isClaimed = Claim().IsClaimed(EventId(), response.claimed == 1);
  if (_groupId != 0 && _groupId != response.groupId) _status = StatusError;
  _groupId = response.groupId;
  const bool hasNews = response.status == StatusJoined || (response.status == StatusOver && !isClaimed);
  if (_status <= StatusOpen && hasNews) {
    _isInfoDue = true;
    _isAnnouncementDue = false;
  }
  _status = response.status;
  _disabled = response.disabled;
  if (IsUserDisabled()) {
    _isInfoDue = _isAnnouncementDue = false;
    if (_status == StatusOver && _extraTime == 0) StartExtraTime();
  }
  if (_status > StatusOpen) UpdateJoinedTournament(response, isClaimed);
  PersistState();
}

void TeamTournamentEventManager::UpdateJoinedTournament(const wire::TtStatusResponseMessage& response,
                                                        bool isClaimed) {
  Leaderboard = response.teams;
  std::ranges::sort(Leaderboard, {},
                    [](const auto& team) { return std::pair(-int64_t(team.starCount), team.teamId); });
  MyTeam = response.members;
  RewardedMemberCount = std::max(response.count, Config().userRewardLimit);
  if (response.teamId == 0 || Leaderboard.empty() || MyTeam.empty()) _isInfoDue = false;
  if (!isClaimed && !IsUserDisabled())
    _extraTime = 0;
  else if (isClaimed && _extraTime == 0)
    StartExtraTime();
  if (isClaimed && response.claimed == 0 && _status == StatusOver)
    BackendCaller::Send<TtClaimCommand>(EventId(), RankOf(response.teamId));  // the first claim got lost
  UpdateTeam(response.teamId);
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
  const int members = int(MyTeam.size());
  if (team == Leaderboard.end() || (user.TeamId() == teamId && user.TeamMemberCount() == members)) return;
  user.UpdateUserTeam(teamId, team->teamName.value_or(""), members);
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

void TeamTournamentEventManager::InsertTempEvents() {
  TournamentEventManager::InsertTempEvents(TeamTournamentKind);
}

}  // namespace game
