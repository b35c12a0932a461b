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
#include "map/map_manager.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"

namespace game {
namespace {

constexpr std::string_view statusNames[] = {"CLOSED", "OPEN", "CONNECTED", "FINISHED"};
// A league is requested from the server once no more than this many levels are left to win.
constexpr int LevelsBeforeLeague = 5;
// Every level has at least 15 moves, so at least 5 are left even with -10 extra moves.
constexpr int FewestExtraMoves = -10, MostExtraMoves = 100;
constexpr int LastStage = 1'000'000;
constexpr int64_t LongestLeague = int64_t(366) * 24 * 60 * 60;

// Moves on to the next stage after a win, even if the game has new levels by now.
const LevelListener movingOn{LevelStep::NextStage, [](const LevelOutcome& outcome) {
                               if (outcome.IsLeague() && ChampionsLeagueHelper::HasEntered())
                                 ChampionsLeagueHelper::Instance()->IncreaseLevelIndex(outcome.Stars);
                             }};

SimpleDbPropertyDao& Texts() { return *SimpleDbPropertyDao::Instance(); }

void Store(std::string_view key, int64_t number) {
  Texts().UpdateOrCreateValueByKey(key, std::to_string(number));
}

std::string OfUser(std::string_view key, int64_t userId) { return std::string(key) + std::to_string(userId); }

// Returns a value stored from the player's last league.
int Kept(std::string_view key) {
  return std::max(0, StoredNumber(Texts().FindValueByKey(OfUser(key, UserIdHelper::Instance()->UserId))));
}

PrizeClaim Claim() {
  const int64_t userId = UserIdHelper::Instance()->UserId;
  return {OfUser(KeyChampionsLeagueClaim, userId), OfUser(KeyChampionsLeagueClaimed, userId)};
}

void ForgetKept(int64_t userId) {
  Texts().DeleteByKey(OfUser(KeyChampionsLeagueGroup, userId));
  Texts().DeleteByKey(OfUser(KeyChampionsLeagueRank, userId));
}

void Log(const wire::ClStatusResponseMessage& status) {
  const auto log = [](const auto&... what) { LogManager::Debug(LogTags::ChampionsLeague, what...); };
  log("Champions League {0} - {1} - {2}", status.ClId, status.status, status.duration);
  if (!status.leaderboard) return;
  log("Group: {0}, members: {1}", status.leaderboard->groupId, status.leaderboard->members.size());
}

// Also returns false if the server already has levels that this device doesn't have yet.
bool HasWonEveryLevel() {
  const int lastOfServer = ServerInfoDataHelper::Instance()->MaxLevel;
  const int last = Constants::HighestLevel();
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= last && lastOfServer > 0 &&
         lastOfServer <= last;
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

ChampionsLeagueHelper::ChampionsLeagueHelper() : _now(Read()) {
  DatabaseManager::Instance()->ReadAgain.Subscribe(*this, [this] { _now = Read(); });
  ResetManager::Instance()->AccountReset.Subscribe(*this, [this](int64_t userId) { Reset(userId); });
  LevelHelper::Instance()->LeagueStageAsked.Subscribe(*this, [](int& stage) { stage = CurrentStage(); });
}

const ChampionsLeagueHelper::State& ChampionsLeagueHelper::Now() {
  static const State none;
  return Instance() ? Instance()->_now : none;
}

ChampionsLeagueHelper::State ChampionsLeagueHelper::Read() {
  const auto number = [](std::string_view key) { return StoredNumber(Texts().FindValueByKey(key)); };
  const std::string name = Texts().FindValueByKey(KeyChampionsLeagueStatus).value_or("");
  const auto status = std::ranges::find(statusNames, name);
  State state;
  if (status != std::end(statusNames)) state.Status = ClStatusType(status - statusNames);
  state.LeagueId = number(KeyChampionsLeagueId);
  state.GroupId = number(KeyChampionsLeagueGroup);
  state.Rank = OnceDataHelper::Instance()->FindValue(KeyChampionsLeagueRank);
  state.EndTime = StoredNumber<int64_t>(Texts().FindValueByKey(KeyChampionsLeagueEndTime));
  state.Progress = ClLevelInfo::Parse(
      SimpleSyncPropertiesDAO::Instance()->FindValueByKey(KeyChampionsLeagueLevelIndex).value_or(""));
  state.Stages = ParseStages(Texts().FindValueByKey(KeyChampionsLeagueLevels).value_or(""));
  return state;
}

// Reads one stage per line, leaving out invalid and unplayable ones.
std::vector<ChampionsLeagueHelper::Stage> ChampionsLeagueHelper::ParseStages(std::string_view text) {
  std::vector<Stage> stages;
  std::istringstream lines{std::string(text)};
  for (std::string line; std::getline(lines, line);) {
    const size_t comma = std::min(line.find(','), line.size());
    const auto number = [&](size_t begin, size_t count) {
      return engine::ToNumber<int>(StringExtensions::Trim(std::string_view(line).substr(begin, count)));
    };
    const auto level = number(0, comma), moves = number(std::min(comma + 1, line.size()), line.npos);
    const bool canBePlayed = level && *level > 0 && *level <= Constants::HighestLevel();
    if (canBePlayed && moves && *moves >= FewestExtraMoves && *moves <= MostExtraMoves)
      stages.push_back({*level, *moves});
  }
  return stages;
}

// --- State ---

ClStatusType ChampionsLeagueHelper::Status() { return Now().Status; }

bool ChampionsLeagueHelper::ConcernsPlayer() {
  return Status() != ClStatusType::CLOSED && HasWonEveryLevel();
}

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
  return Status() == ClStatusType::FINISHED && GetRewards().IsReadable();
}

bool ChampionsLeagueHelper::ShouldCheckChampionsLeague() {
  return LevelHelper::Instance()->GetHighestLevelUserWon() >= Constants::HighestLevel() - LevelsBeforeLeague;
}

// Deletes the stored place if it isn't shown any more.
bool ChampionsLeagueHelper::ShouldShowRankAfterChampionsLeague() {
  if (Status() == ClStatusType::CONNECTED || (Rank() == 0 && GroupId() == 0)) return false;
  const bool wonAll = LevelHelper::Instance()->GetHighestLevelUserWon() >= Constants::HighestLevel();
  if (wonAll && Rank() > 0 && GroupId() > 0) return true;
  engine::Guarded("ChampionsLeagueHelper", [] { ForgetKept(UserIdHelper::Instance()->UserId); });
  return false;
}

int ChampionsLeagueHelper::LeagueId() { return Now().LeagueId; }

int ChampionsLeagueHelper::GroupId() {
  return Now().GroupId > 0 ? Now().GroupId : Kept(KeyChampionsLeagueGroup);
}

int ChampionsLeagueHelper::Rank() { return Now().Rank > 0 ? Now().Rank : Kept(KeyChampionsLeagueRank); }

int64_t ChampionsLeagueHelper::Duration() {
  return std::max<int64_t>(0, Now().EndTime - engine::Clock::Current().UtcSeconds());
}

const std::vector<wire::ClMember>& ChampionsLeagueHelper::Leaderboard() {
  static const std::vector<wire::ClMember> none;
  return Instance() ? Instance()->_leaderboard : none;
}

RankRewards ChampionsLeagueHelper::GetRewards() {
  return RankRewards(Texts().FindValueByKey(KeyChampionsLeagueRewards).value_or(""));
}

std::vector<RankedPlayer> ChampionsLeagueHelper::Ranking() {
  const RankRewards rewards = GetRewards();
  const std::string userId = std::to_string(UserIdHelper::Instance()->UserId);
  std::vector<RankedPlayer> players;
  for (const wire::ClMember& member : Leaderboard()) {
    const int rank = int(players.size()) + 1;
    players.push_back(
        {member.nickname.value_or(""), member.id == userId, rank, member.score, rewards.Of(rank)});
  }
  return players;
}

// --- Stages ---

// The stages repeat: after the last one, the player starts again with the first.
ChampionsLeagueHelper::Stage ChampionsLeagueHelper::CurrentLevel() {
  const State& now = Now();
  if (now.Stages.empty() || now.Progress.Index < 0) return {};
  return now.Stages[size_t(now.Progress.Index) % now.Stages.size()];
}

int ChampionsLeagueHelper::LevelNo() { return std::max(0, Now().Progress.Index) + 1; }
int ChampionsLeagueHelper::CurrentStage() { return IsInChampionsLeague() ? LevelNo() : 0; }
int ChampionsLeagueHelper::Level() { return CurrentLevel().Level; }
int ChampionsLeagueHelper::MoveCount() { return CurrentLevel().MoveCount; }

std::string ChampionsLeagueHelper::GetStageStringWithLevel(int stage) {
  return engine::Format(engine::Term("Stage"), stage);
}

int ChampionsLeagueHelper::TotalStarCountSinceLevelSync() { return Now().Progress.Stars; }

bool ChampionsLeagueHelper::IsLevelsSynced() {
  return SimpleSyncPropertiesDAO::Instance()->IsKeySynced(KeyChampionsLeagueLevelIndex);
}

void ChampionsLeagueHelper::IncreaseLevelIndex(int stars) {
  SetProgress({_now.Progress.Index + 1, _now.Progress.Stars + stars}, false);
}

// If another stage was won in the meantime, it still has to be reported.
void ChampionsLeagueHelper::LevelSynced(int levelNo, int stars) {
  const ClLevelInfo& progress = _now.Progress;
  SetProgress({progress.Index, std::max(0, progress.Stars - stars)}, levelNo == LevelNo());
}

void ChampionsLeagueHelper::SetProgress(ClLevelInfo progress, bool synced) {
  _now.Progress = progress;
  SimpleSyncPropertiesDAO::Instance()->UpdateOrCreateValueByKey(KeyChampionsLeagueLevelIndex, progress.Text(),
                                                                synced);
}

// --- Updates from the server ---

void ChampionsLeagueHelper::CheckStatus(CommandList& commands) {
  commands.Add<CLGetStatusCommand>([](const wire::ClStatusResponseMessage* status) {
    if (status && Instance()) Instance()->UpdateStatusFromBackend(*status);
    MapManager* map = MapManager::Instance();
    if (!map || !(status || map->IsMapReady())) return;
    if (status && status->status != ClStatusType::CLOSED) map->StartAnimationFlowOnFocusIn();
    map->ShouldShowChampionsLeague();
  });
}

// Returns whether the league is over and its prizes are invalid, and nobody has corrected them for a day.
bool ChampionsLeagueHelper::HasNoPrize(const wire::ClStatusResponseMessage& status) {
  if (RankRewards(status.rewards).IsReadable()) {
    Texts().DeleteByKey(KeyChampionsLeagueUnknown);
    return false;
  }
  return status.status == ClStatusType::FINISHED && IsAwaitedInVain(KeyChampionsLeagueUnknown);
}

// If the prize was claimed but the response hasn't arrived, the old league is kept, even if the server
// already has another one. If the prize was paid but the server still offers it, the server has missed the
// claim. The claim is then repeated without another payment, because the server wouldn't offer the next
// league otherwise.
void ChampionsLeagueHelper::UpdateStatusFromBackend(const wire::ClStatusResponseMessage& status) {
  Log(status);
  const bool isOver = status.status == ClStatusType::FINISHED;
  const PrizeClaim claim = Claim();
  if (CanClaimRewards() && claim.IsAsked(_now.LeagueId) && !(isOver && status.ClId == _now.LeagueId)) return;
  if (status.status == ClStatusType::CLOSED) return Reset();
  if (HasNoPrize(status) || (isOver && claim.IsPaid(status.ClId))) {
    BackendCaller::Send<CLClaimCommand>(status.ClId);
    return Reset();
  }
  Transaction changes(*DatabaseManager::Instance());
  const bool isNew = _now.LeagueId != status.ClId;
  _now.LeagueId = status.ClId;
  _now.EndTime =
      engine::Clock::Current().UtcSeconds() + std::clamp<int64_t>(status.duration, 0, LongestLeague);
  Store(KeyChampionsLeagueId, _now.LeagueId);
  Store(KeyChampionsLeagueEndTime, _now.EndTime);
  SetStatus(status.status);
  Texts().UpdateOrCreateValueByKey(KeyChampionsLeagueRewards, status.rewards);
  SetStages(status.levels);
  UpdateLeaderboardFromBackend(status.leaderboard, isNew);
  changes.Commit();
}

void ChampionsLeagueHelper::SetStatus(ClStatusType status) {
  _now.Status = status;
  Texts().UpdateOrCreateValueByKey(KeyChampionsLeagueStatus, std::string(statusNames[engine::Index(status)]));
}

// Stores only playable stages. If there are none, keeps the previous ones.
void ChampionsLeagueHelper::SetStages(std::string_view text) {
  std::vector<Stage> stages = ParseStages(text);
  if (stages.empty()) return;
  _now.Stages = std::move(stages);
  std::string lines;
  for (const Stage& stage : _now.Stages)
    lines +=
        (lines.empty() ? "" : "\n") + std::to_string(stage.Level) + "," + std::to_string(stage.MoveCount);
  Texts().UpdateOrCreateValueByKey(KeyChampionsLeagueLevels, lines);
}

// The end time, the stages and the prizes are already known, because the player enters the league that was
// open.
void ChampionsLeagueHelper::JoinChampionsLeague(const std::optional<wire::ClLeaderboard>& leaderboard) {
  Transaction changes(*DatabaseManager::Instance());
  _now.GroupId = _now.Rank = 0;
  OnceDataHelper::Instance()->Remove(KeyChampionsLeagueRank);
  Texts().DeleteByKey(KeyChampionsLeagueGroup);
  ForgetKept(UserIdHelper::Instance()->UserId);
  SetProgress({}, true);
  SetStatus(ClStatusType::CONNECTED);
  UpdateLeaderboardFromBackend(leaderboard, false);
  changes.Commit();
}

void ChampionsLeagueHelper::UpdateLeaderboardFromBackend(
    const std::optional<wire::ClLeaderboard>& leaderboard, bool shouldForceLevelIndex) {
  if (!leaderboard) return;
  _now.GroupId = leaderboard->groupId;
  Store(KeyChampionsLeagueGroup, _now.GroupId);
  SortLeaderboard(*leaderboard);
  const std::string userId = std::to_string(UserIdHelper::Instance()->UserId);
  const auto own = std::ranges::find(_leaderboard, userId, &wire::ClMember::id);
  // Number of stages won according to the server, maybe on another device.
  const int reached = own == _leaderboard.end() ? 0 : std::clamp(own->score, 1, LastStage) - 1;
  if (shouldForceLevelIndex || _now.Progress.Index < reached) SetProgress({reached, 0}, true);
}

void ChampionsLeagueHelper::UpdateLeaderboardFromDialog(const wire::ClLeaderboard& leaderboard) {
  Transaction changes(*DatabaseManager::Instance());
  SortLeaderboard(leaderboard);
  changes.Commit();
}

void ChampionsLeagueHelper::SortLeaderboard(const wire::ClLeaderboard& leaderboard) {
  _leaderboard = leaderboard.members;
  // Among players on the same stage, the first to reach it is ranked higher.
  std::ranges::stable_sort(_leaderboard, [](const wire::ClMember& a, const wire::ClMember& b) {
    return a.score != b.score ? a.score > b.score : a.enterDate < b.enterDate;
  });
  const std::string userId = std::to_string(UserIdHelper::Instance()->UserId);
  const auto own = std::ranges::find(_leaderboard, userId, &wire::ClMember::id);
  SetRank(int(std::min<ptrdiff_t>(own - _leaderboard.begin() + 1, std::ssize(_leaderboard))));
}

void ChampionsLeagueHelper::SetRank(int rank) {
  if (_now.Rank == rank) return;
  _now.Rank = rank;
  OnceDataHelper::Instance()->SetValue(KeyChampionsLeagueRank, rank);
  if (MapManager* map = MapManager::Instance()) map->UpdateChampionsLeagueRank(rank);
}

// --- The end ---

void ChampionsLeagueHelper::ClaimRewards(std::function<void(bool)> onClaimed) {
  BackendCaller::Send<CLClaimCommand>(LeagueId(), Claim().Ask(LeagueId(), [onClaimed](bool success) {
    onClaimed(success);
    if (success && Instance()) Instance()->RewardsClaimed();
  }));
}

// The next league is requested by the dialog when it closes.
void ChampionsLeagueHelper::RewardsClaimed() {
  Reset();
  if (MapManager* map = MapManager::Instance()) map->ShouldShowChampionsLeague();
}

void ChampionsLeagueHelper::Reset() { Reset(UserIdHelper::Instance()->UserId); }

void ChampionsLeagueHelper::Reset(int64_t userId) {
  Transaction changes(*DatabaseManager::Instance());
  if (_now.GroupId > 0 && _now.Rank > 0) {
    Store(OfUser(KeyChampionsLeagueGroup, userId), _now.GroupId);
    Store(OfUser(KeyChampionsLeagueRank, userId), _now.Rank);
  }
  if (GroupId() <= 0 || Rank() <= 0) Texts().DeleteByKey(KeyChampionsLeagueRewards);
  for (StoredKey key : {KeyChampionsLeagueId, KeyChampionsLeagueEndTime, KeyChampionsLeagueStatus,
                        KeyChampionsLeagueGroup, KeyChampionsLeagueLevels, KeyChampionsLeagueUnknown})
    Texts().DeleteByKey(key);
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyChampionsLeagueLevelIndex);
  OnceDataHelper::Instance()->Remove(KeyChampionsLeagueRank);
  changes.Commit();
  _now = {};
  _leaderboard.clear();
}

}  // namespace game
