#include "league/champions_league_helper.h"

#include <algorithm>
#include <sstream>

#include "backend/backend_caller.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/database_manager.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "data/reset_manager.h"
#include "data/server_info_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/texts.h"
#include "engine/value.h"
#include "events/event_state.h"
#include "events/prize_claim.h"
#include "league/cl_commands.h"
#include "levels/level_record.h"
#include "map/map_manager.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"

namespace game {
namespace {

constexpr std::string_view statusNames[] = {"CLOSED", "OPEN", "CONNECTED", "FINISHED"};
// When the map opens, the game requests the state of the league if the player has at most this many levels
// left to win.
constexpr int LevelsBeforeLeague = 5;
// Limits for values from the server. Every level has at least 15 moves, so at least 5 are left with -10 extra
// moves.
constexpr int MinExtraMoves = -10, MaxExtraMoves = 100;
constexpr int MaxStage = 1'000'000;
constexpr int64_t MaxLeagueSeconds = int64_t(366) * 24 * 60 * 60;

// Advances the player to the next stage after a win in the league. Checks HasEntered, because
// IsInChampionsLeague returns false as soon as the server has new levels.
const LevelListener stageListener{LevelStep::AdvanceStage, [](const LevelOutcome& outcome) {
                                    if (outcome.IsLeague() && ChampionsLeagueHelper::HasEntered())
                                      ChampionsLeagueHelper::Instance()->IncreaseLevelIndex(outcome.Stars);
                                  }};

SimpleDbPropertyDao& Properties() { return *SimpleDbPropertyDao::Instance(); }

template <class T = int>
T StoredNumber(std::string_view key) {
  return NumberOrZero<T>(Properties().FindValueByKey(key));
}

void Store(std::string_view key, int64_t number) {
  Properties().UpdateOrCreateValueByKey(key, std::to_string(number));
}

// Returns the player's group or place in their last league, or 0 if there is none. `key`:
// KeyChampionsLeagueGroup or KeyChampionsLeagueRank.
int LastLeagueValue(std::string_view key) { return std::max(0, StoredNumber(UserKey(key))); }

PrizeClaim Claim() { return {UserKey(KeyPendingChampionsLeagueClaim), UserKey(KeyLastClaimedLeague)}; }

void ClearLastLeague(int64_t userId) {
  Properties().DeleteByKey(UserKey(KeyChampionsLeagueGroup, userId));
  Properties().DeleteByKey(UserKey(KeyChampionsLeagueRank, userId));
}

void Log(const wire::ClStatusResponseMessage& status) {
  const auto log = [](const auto&... values) { LogManager::Debug(LogTags::ChampionsLeague, values...); };
  log("Champions League {0} - {1} - {2}", status.ClId, status.status, status.duration);
  if (!status.leaderboard) return;
  log("Group: {0}, members: {1}", status.leaderboard->groupId, status.leaderboard->members.size());
}

// Returns whether the player has won every level. Returns false if the server already has levels that this
// device doesn't have yet.
bool HasWonEveryLevel() {
  const int lastOfServer = ServerInfoDataHelper::Instance()->MaxLevel;
  const int last = HighestPlayableLevel();
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= last && lastOfServer > 0 &&
         lastOfServer <= last;
}

// Returns whether this member of the group is the player.
bool IsOwn(const wire::ClMember& member) {
  return member.id == std::to_string(UserIdHelper::Instance()->UserId);
}

std::optional<int> ReadNumber(std::string_view text) {
  return engine::ToNumber<int>(StringExtensions::Trim(text));
}

}  // namespace

ClLevelInfo ClLevelInfo::Parse(std::string_view text) {
  const size_t colon = text.find(':');
  if (colon == text.npos) return {engine::ToNumber<int>(text).value_or(0)};
  const std::string_view stars = text.substr(colon + 1);
  if (stars.find(':') != stars.npos) return {};
  return {engine::ToNumber<int>(text.substr(0, colon)).value_or(0), engine::ToNumber<int>(stars).value_or(0)};
}

std::string ClLevelInfo::Text() const { return std::to_string(Index) + ":" + std::to_string(Stars); }

ChampionsLeagueHelper::ChampionsLeagueHelper() : _state(Read()) {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { _state = Read(); });
  ResetManager::Instance()->AccountDataDeleted.Subscribe(*this, [this](int64_t userId) { Reset(userId); });
  LevelHelper::Instance()->LeagueStageRequested.Subscribe(*this, [](int& stage) { stage = CurrentStage(); });
}

const ChampionsLeagueHelper::State& ChampionsLeagueHelper::CurrentState() {
  static const State none;
  return Instance() ? Instance()->_state : none;
}

ChampionsLeagueHelper::State ChampionsLeagueHelper::Read() {
  State state;
  const std::string statusName = Properties().FindValueByKey(KeyChampionsLeagueStatus).value_or("");
  const auto status = std::ranges::find(statusNames, statusName);
  if (status != std::end(statusNames)) state.Status = ClStatusType(status - statusNames);
  state.LeagueId = StoredNumber(KeyChampionsLeagueId);
  state.GroupId = StoredNumber(KeyChampionsLeagueGroup);
  state.Rank = OnceDataHelper::Instance()->FindValue(KeyChampionsLeagueRank);
  state.EndTime = StoredNumber<int64_t>(KeyChampionsLeagueEndTime);
  state.Progress = ClLevelInfo::Parse(
      SimpleSyncPropertiesDAO::Instance()->FindValueByKey(KeyChampionsLeagueLevelIndex).value_or(""));
  state.Stages = ParseStages(Properties().FindValueByKey(KeyChampionsLeagueLevels).value_or(""));
  return state;
}

// Reads one stage per line, in the format "level,extra moves". Leaves out invalid and unplayable stages.
std::vector<ChampionsLeagueHelper::Stage> ChampionsLeagueHelper::ParseStages(std::string_view text) {
  std::vector<Stage> stages;
  std::istringstream lines{std::string(text)};
  for (std::string line; std::getline(lines, line);) {
    const size_t comma = line.find(',');
    if (comma == line.npos) continue;
    const std::optional<int> level = ReadNumber(line.substr(0, comma));
    const std::optional<int> moves = ReadNumber(line.substr(comma + 1));
    const bool canBePlayed = level && *level > 0 && *level <= HighestPlayableLevel();
    const bool areMovesValid = moves && *moves >= MinExtraMoves && *moves <= MaxExtraMoves;
    if (canBePlayed && areMovesValid) stages.push_back({*level, *moves});
  }
  return stages;
}

// --- State ---

ClStatusType ChampionsLeagueHelper::Status() { return CurrentState().Status; }

bool ChampionsLeagueHelper::IsAvailable() { return Status() != ClStatusType::CLOSED && HasWonEveryLevel(); }

bool ChampionsLeagueHelper::CanJoinChampionsLeague() {
  return Status() == ClStatusType::OPEN && HasWonEveryLevel();
}

bool ChampionsLeagueHelper::HasEntered() {
  return Status() == ClStatusType::CONNECTED || Status() == ClStatusType::FINISHED;
}

bool ChampionsLeagueHelper::IsInChampionsLeague() {
  const game::Level* level = LevelBuilder::ActiveLevel();
  return HasEntered() && HasWonEveryLevel() && !(level && level->Attempt.IsDownloadedTest());
}

bool ChampionsLeagueHelper::CanClaimRewards() {
  return Status() == ClStatusType::FINISHED && GetRewards().IsValid();
}

bool ChampionsLeagueHelper::ShouldCheckChampionsLeague() {
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= HighestPlayableLevel() - LevelsBeforeLeague;
}

// Returns whether to show the player's place in the last league. If there are new levels to win, deletes
// the stored place and returns false.
bool ChampionsLeagueHelper::ShouldShowRankAfterChampionsLeague() {
  if (Status() == ClStatusType::CONNECTED || (Rank() == 0 && GroupId() == 0)) return false;
  const bool wonAll = LevelHelper::Instance()->GetHighestLevelUserWon() >= HighestPlayableLevel();
  if (wonAll && Rank() > 0 && GroupId() > 0) return true;
  engine::RunGuarded("ChampionsLeagueHelper", [] { ClearLastLeague(UserIdHelper::Instance()->UserId); });
  return false;
}

int ChampionsLeagueHelper::LeagueId() { return CurrentState().LeagueId; }

int ChampionsLeagueHelper::GroupId() {
  return CurrentState().GroupId > 0 ? CurrentState().GroupId : LastLeagueValue(KeyChampionsLeagueGroup);
}

int ChampionsLeagueHelper::Rank() {
  return CurrentState().Rank > 0 ? CurrentState().Rank : LastLeagueValue(KeyChampionsLeagueRank);
}

int64_t ChampionsLeagueHelper::Duration() {
  return std::max<int64_t>(0, CurrentState().EndTime - engine::Clock::Current().UtcSeconds());
}

const std::vector<wire::ClMember>& ChampionsLeagueHelper::Leaderboard() {
  static const std::vector<wire::ClMember> none;
  return Instance() ? Instance()->_leaderboard : none;
}

RankRewards ChampionsLeagueHelper::GetRewards() {
  return RankRewards(Properties().FindValueByKey(KeyChampionsLeagueRewards).value_or(""));
}

std::vector<RankedPlayer> ChampionsLeagueHelper::Ranking() {
  const RankRewards rewards = GetRewards();
  std::vector<RankedPlayer> players;
  for (const wire::ClMember& member : Leaderboard()) {
    const int rank = int(players.size()) + 1;
    players.push_back(
        {member.nickname.value_or(""), IsOwn(member), rank, member.score, rewards.ForRank(rank)});
  }
  return players;
}

// --- Stages ---

// Returns the stage that the player has reached. After the last stage, the list starts again with the first.
ChampionsLeagueHelper::Stage ChampionsLeagueHelper::CurrentLevel() {
  const State& state = CurrentState();
  if (state.Stages.empty() || state.Progress.Index < 0) return {};
  return state.Stages[size_t(state.Progress.Index) % state.Stages.size()];
}

int ChampionsLeagueHelper::LevelNo() { return std::max(0, CurrentState().Progress.Index) + 1; }
int ChampionsLeagueHelper::CurrentStage() { return IsInChampionsLeague() ? LevelNo() : 0; }
int ChampionsLeagueHelper::Level() { return CurrentLevel().Level; }
int ChampionsLeagueHelper::MoveCount() { return CurrentLevel().MoveCount; }

std::string ChampionsLeagueHelper::GetStageStringWithLevel(int stage) {
  return engine::Format(engine::Term("Stage"), stage);
}

int ChampionsLeagueHelper::TotalStarCountSinceLevelSync() { return CurrentState().Progress.Stars; }

bool ChampionsLeagueHelper::IsLevelsSynced() {
  return SimpleSyncPropertiesDAO::Instance()->IsKeySynced(KeyChampionsLeagueLevelIndex);
}

void ChampionsLeagueHelper::IncreaseLevelIndex(int stars) {
  SetProgress({_state.Progress.Index + 1, _state.Progress.Stars + stars}, false);
}

// Marks the stage and its stars as reported. If the player has won another stage since the request was sent,
// that stage still has to be reported.
void ChampionsLeagueHelper::LevelSynced(int levelNo, int stars) {
  const ClLevelInfo& progress = _state.Progress;
  SetProgress({progress.Index, std::max(0, progress.Stars - stars)}, levelNo == LevelNo());
}

// `synced`: whether the server already knows this progress.
void ChampionsLeagueHelper::SetProgress(ClLevelInfo progress, bool synced) {
  _state.Progress = progress;
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyChampionsLeagueLevelIndex, progress.Text(),
                                                                synced);
}

// --- Updates from the server ---

void ChampionsLeagueHelper::AddStatusCommand(CommandList& commands) {
  commands.Add<CLGetStatusCommand>([](const wire::ClStatusResponseMessage* status) {
    if (status && Instance()) Instance()->UpdateStatusFromBackend(*status);
    // Without a response, the open map still has to show that the time of the league is up.
    MapManager* map = MapManager::Instance();
    const bool canUpdateMap = map && (status || map->IsMapReady());
    if (!canUpdateMap) return;
    if (status && status->status != ClStatusType::CLOSED) map->StartAnimationFlowOnFocusIn();
    map->ShouldShowChampionsLeague();  // changes the map's picture and icons
  });
}

// If the league is over but the server sends invalid prizes, records since when. Returns true if that was at
// least a day ago, so that the player no longer waits for a prize.
bool ChampionsLeagueHelper::CheckForInvalidPrizes(const wire::ClStatusResponseMessage& status) {
  if (RankRewards(status.rewards).IsValid()) {
    Properties().DeleteByKey(KeyChampionsLeagueRewardsInvalidSince);
    return false;
  }
  return status.status == ClStatusType::FINISHED &&
         StartOrCheckDayTimeout(KeyChampionsLeagueRewardsInvalidSince);
}

// Keeps the old league while the claim for its prize is pending. If the server offers a prize that the player
// already has, claims it again without giving it to the player twice. The server then offers the next league.
void ChampionsLeagueHelper::UpdateStatusFromBackend(const wire::ClStatusResponseMessage& status) {
  Log(status);
  const bool isOver = status.status == ClStatusType::FINISHED;
  const bool isNew = _state.LeagueId != status.ClId;
  const PrizeClaim claim = Claim();
  const bool isClaimPending = CanClaimRewards() && claim.IsPending(_state.LeagueId);
  const bool offersSamePrize = isOver && !isNew;
  if (isClaimPending && !offersSamePrize) return;
  if (status.status == ClStatusType::CLOSED) return Reset();
  const bool isPaid = isOver && claim.IsPaid(status.ClId);
  if (CheckForInvalidPrizes(status) || isPaid) {  // the server offers the next league only after a claim
    BackendCaller::Send<CLClaimCommand>(status.ClId);
    return Reset();
  }
  const bool isStageOutdated = isNew || !HasEntered();  // the stored stage is from the last league
  Transaction changes(*DatabaseManager::Instance());
  _state.LeagueId = status.ClId;
  _state.EndTime =
      engine::Clock::Current().UtcSeconds() + std::clamp<int64_t>(status.duration, 0, MaxLeagueSeconds);
  Store(KeyChampionsLeagueId, _state.LeagueId);
  Store(KeyChampionsLeagueEndTime, _state.EndTime);
  SetStatus(status.status);
  Properties().UpdateOrCreateValueByKey(KeyChampionsLeagueRewards, status.rewards);
  SetStages(status.levels);
  if (isNew && !status.leaderboard) SetProgress({}, true);
  UpdateLeaderboardFromBackend(status.leaderboard, isStageOutdated);
  changes.Commit();
}

void ChampionsLeagueHelper::SetStatus(ClStatusType status) {
  _state.Status = status;
  Properties().UpdateOrCreateValueByKey(KeyChampionsLeagueStatus,
                                        std::string(statusNames[engine::Index(status)]));
}

// Stores only playable stages. If there are none, keeps the previous ones.
void ChampionsLeagueHelper::SetStages(std::string_view text) {
  std::vector<Stage> stages = ParseStages(text);
  if (stages.empty()) return;
  _state.Stages = std::move(stages);
  std::string lines;
  for (const Stage& stage : _state.Stages)
    lines +=
        (lines.empty() ? "" : "\n") + std::to_string(stage.Level) + "," + std::to_string(stage.MoveCount);
  Properties().UpdateOrCreateValueByKey(KeyChampionsLeagueLevels, lines);
}

// Deletes what is left of the player's last league, and stores their group and place in the new one. The end
// time, the stages and the prizes were already stored when the league was offered.
void ChampionsLeagueHelper::JoinChampionsLeague(const std::optional<wire::ClLeaderboard>& leaderboard) {
  Transaction changes(*DatabaseManager::Instance());
  _state.GroupId = _state.Rank = 0;
  OnceDataHelper::Instance()->Remove(KeyChampionsLeagueRank);
  Properties().DeleteByKey(KeyChampionsLeagueGroup);
  ClearLastLeague(UserIdHelper::Instance()->UserId);
  SetProgress({}, true);  // there is nothing to report yet
  SetStatus(ClStatusType::CONNECTED);
  UpdateLeaderboardFromBackend(leaderboard, false);
  changes.Commit();
}

// `shouldForceLevelIndex`: whether to set the player's stage to the server's, even if it is lower. Necessary
// in a new league, because the stored stage is from the last one.
void ChampionsLeagueHelper::UpdateLeaderboardFromBackend(
    const std::optional<wire::ClLeaderboard>& leaderboard, bool shouldForceLevelIndex) {
  if (!leaderboard) return;
  _state.GroupId = leaderboard->groupId;
  Store(KeyChampionsLeagueGroup, _state.GroupId);
  SetLeaderboard(*leaderboard);
  const auto own = std::ranges::find_if(_leaderboard, IsOwn);
  // Number of stages won according to the server, possibly on another device.
  const int stagesWon = own == _leaderboard.end() ? 0 : std::clamp(own->score, 1, MaxStage) - 1;
  if (shouldForceLevelIndex || _state.Progress.Index < stagesWon) SetProgress({stagesWon, 0}, true);
}

// If the disk is full, the dialog can still show the new ranking.
void ChampionsLeagueHelper::UpdateLeaderboardFromDialog(const wire::ClLeaderboard& leaderboard) {
  engine::RunGuarded("ChampionsLeagueHelper", [&] {
    Transaction changes(*DatabaseManager::Instance());
    SetLeaderboard(leaderboard);
    changes.Commit();
  });
}

void ChampionsLeagueHelper::SetLeaderboard(const wire::ClLeaderboard& leaderboard) {
  _leaderboard = leaderboard.members;
  // The score is the stage that a player has reached. Among players on the same stage, the first to reach it
  // is ranked higher.
  std::ranges::stable_sort(_leaderboard, [](const wire::ClMember& a, const wire::ClMember& b) {
    return a.score != b.score ? a.score > b.score : a.enterDate < b.enterDate;
  });
  const auto own = std::ranges::find_if(_leaderboard, IsOwn);
  const int rank = int(own - _leaderboard.begin()) + 1;
  SetRank(std::min(rank, int(_leaderboard.size())));  // players missing from the list get the last place
}

void ChampionsLeagueHelper::SetRank(int rank) {
  if (_state.Rank == rank) return;
  _state.Rank = rank;
  OnceDataHelper::Instance()->SetValue(KeyChampionsLeagueRank, rank);
  if (MapManager* map = MapManager::Instance()) map->UpdateChampionsLeagueRank(rank);
}

// --- End of the league ---

void ChampionsLeagueHelper::ClaimRewards(std::function<void(bool)> onClaimed) {
  BackendCaller::Send<CLClaimCommand>(LeagueId(), Claim().Start(LeagueId(), [onClaimed](bool success) {
    onClaimed(success);
    if (success && Instance()) Instance()->RewardsClaimed();
  }));
}

// Deletes the league and updates the map. CLRewardsDialog requests the next league when it closes.
void ChampionsLeagueHelper::RewardsClaimed() {
  Reset();
  if (MapManager* map = MapManager::Instance()) map->ShouldShowChampionsLeague();
}

void ChampionsLeagueHelper::Reset() { Reset(UserIdHelper::Instance()->UserId); }

// Stores the player's group and place under another key, because the map still shows them after the league.
void ChampionsLeagueHelper::Reset(int64_t userId) {
  Transaction changes(*DatabaseManager::Instance());
  if (_state.GroupId > 0 && _state.Rank > 0) {
    Store(UserKey(KeyChampionsLeagueGroup, userId), _state.GroupId);
    Store(UserKey(KeyChampionsLeagueRank, userId), _state.Rank);
  }
  // The ranking also shows the prizes, so they are kept as long as there is a place to show.
  if (GroupId() <= 0 || Rank() <= 0) Properties().DeleteByKey(KeyChampionsLeagueRewards);
  for (StoredKey key :
       {KeyChampionsLeagueId, KeyChampionsLeagueEndTime, KeyChampionsLeagueStatus, KeyChampionsLeagueGroup,
        KeyChampionsLeagueLevels, KeyChampionsLeagueRewardsInvalidSince})
    Properties().DeleteByKey(key);
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyChampionsLeagueLevelIndex);
  OnceDataHelper::Instance()->Remove(KeyChampionsLeagueRank);
  changes.Commit();
  _state = {};
  _leaderboard.clear();
}

}  // namespace game
