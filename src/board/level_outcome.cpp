#include "board/level_outcome.h"

#include <algorithm>
#include <optional>

#include "board/level.h"
#include "board/level_builder.h"
#include "data/database_manager.h"
#include "data/game_play_crash.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/record.h"
#include "levels/item_types.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr const char* context = "LevelOutcome";

struct Listener {
  LevelStep Step;
  LevelListener::Callback Notify;
};

// Returns all registered listeners, sorted by LevelStep. Static initialisers register them before main().
std::vector<Listener>& Listeners() {
  static std::vector<Listener> all;
  return all;
}

// Calls a listener. If it throws, its changes are rolled back, and the other listeners still run. Only a
// database error stops all of them.
void Notify(const Listener& listener, const LevelOutcome& outcome) {
  try {
    Transaction transaction(*DatabaseManager::Instance());
    listener.Notify(outcome);
    transaction.Commit();
  } catch (const SqliteException&) {
    throw;
  } catch (const std::exception& error) {
    engine::ReportFailure(context, error.what());
  }
}

// Calls the listeners of all steps from `first` to `last`.
void RunSteps(LevelStep first, LevelStep last, const LevelOutcome& outcome) {
  for (const Listener& listener : Listeners()) {
    const LevelStep step = listener.Step;
    const bool isRecord = step >= LevelStep::StoreResult && step <= LevelStep::FillStarChest;
    if (step >= first && step <= last && !(isRecord && outcome.IsTest)) Notify(listener, outcome);
  }
}

void RunStep(LevelStep step, const LevelOutcome& outcome) { RunSteps(step, step, outcome); }

// Stores all of the changes or none. Returns whether they were stored.
template <class Changes>
bool RunInTransaction(Changes changes) {
  return engine::RunGuarded(context, [&] {
    Transaction transaction(*DatabaseManager::Instance());
    changes();
    transaction.Commit();
  });
}

// Takes a life. Returns false if the number of lives stays the same, as with unlimited lives.
bool TakeLife() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int before = lives.CurrentLifeData().LivesCount;
  lives.UseLife();
  return lives.GetNumberOfLives() < before;
}

// Gives the player back the life that the attempt has cost. Called when the level has been won or couldn't
// start.
void ReturnLife(const Attempt& attempt) {
  if (attempt.HasTakenLife) LifeStatusHelper::Instance()->IncreaseLife(false);
  ResetGamePlayCrash();
}

// --- The pending win ---

// A win that couldn't be stored. Kept in memory, so that the game can try to store it again.
engine::PerRun<std::optional<LevelOutcome>> pendingWin;

// Stored fields of a pending win, with their names.
constexpr auto storedFields = [](auto& fields, auto& outcome) {
  fields("Game", outcome.GameId);
  fields("User", outcome.UserId);
  fields("Level", outcome.LevelNo);
  fields("Name", outcome.Name);
  fields("IsTest", outcome.IsTest);
  fields("Stage", outcome.LeagueStage);
  fields("Score", outcome.Score);
  fields("StarScores", outcome.StarScores);
  fields("MovesGiven", outcome.MovesAtStart);
  fields("MovesMade", outcome.MovesMade);
  fields("MovesLeft", outcome.MovesLeft);
  fields("MovesBought", outcome.MovesBought);
  fields("Offers", outcome.OffersShown);
  fields("Duration", outcome.Duration);
  fields("Ready", outcome.ReadyTime);
  fields("End", outcome.EndTime);
};

std::string SerializeWin(const LevelOutcome& outcome) {
  engine::RecordWriter writer;
  storedFields(writer, outcome);
  engine::Value goals = engine::Value::Object();
  for (const Goal& goal : outcome.Goals) goals.Set(std::string(Name(goal.Type)), goal.TotalCount);
  writer("Goals", goals);
  return writer.Text();
}

LevelOutcome ParsePendingWin(const std::string& text) {
  const engine::Value json = engine::Value::Parse(text);
  engine::RecordReader record(json, "KeptWin");
  LevelOutcome outcome;
  storedFields(record, outcome);
  for (const auto& [typeName, totalCount] : json["Goals"].Members()) {
    ItemType type;
    if (!engine::ReadField(engine::Value(typeName), type)) continue;
    Goal& goal = outcome.Goals.emplace_back(type, int(totalCount.AsNumber()));
    goal.Count = 0;  // after a win, all goals are met
  }
  return outcome;
}

std::optional<LevelOutcome> FindPendingWin() {
  if (*pendingWin) return *pendingWin;
  const auto text = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyPendingWin);
  if (!text) return {};
  std::optional<LevelOutcome> found;
  if (!engine::RunGuarded(context, [&] { found = ParsePendingWin(*text); }))
    engine::RunGuarded(context, [] { SimpleDbPropertyDao::Instance()->DeleteByKey(KeyPendingWin); });
  return found;
}

// Whether the player moves on to the next level on the map: after the first win of a level, and after each
// stage of the league.
bool AdvancesToNextLevel(const LevelOutcome& outcome) {
  if (outcome.IsTest) return false;
  if (outcome.IsLeague()) return LevelHelper::Instance()->LeagueStage() > 0;
  return outcome.OldScore == 0 && outcome.LevelNo >= outcome.HighestLevel;
}

// Adds the player's progress before this attempt.
void AddEarlierProgress(LevelOutcome& outcome) {
  const LevelHelper& levels = *LevelHelper::Instance();
  const LevelEntity before = levels.GetLevelEntity(outcome.LevelNo);
  outcome.HighestLevel = levels.GetHighestLevelUserWon();
  outcome.OldScore = before.Score;
  outcome.OldStars = before.Stars;
}

}  // namespace

void LevelOutcome::SetScore(int score) {
  Score = score;
  Stars = int(std::ranges::count_if(StarScores, [&](int limit) { return score >= limit; }));
}

LevelListener::LevelListener(LevelStep step, Callback callback) {
  std::vector<Listener>& all = Listeners();
  const auto later = std::ranges::upper_bound(all, step, {}, &Listener::Step);
  all.insert(later, {step, callback});
}

// --- Starting and losing ---

// Takes a life when the level starts. If the disk is full, the level starts without costing a life.
void OnLevelStarted(Attempt& attempt) {
  bool tookLife = false;
  const bool stored = RunInTransaction([&] {
    tookLife = TakeLife();
    SetGamePlayCrash();
    RunStep(LevelStep::TakeCrowns, LevelOutcome(attempt));
  });
  attempt.HasTakenLife = stored && tookLife;
}

void OnLevelReady(const LevelOutcome& outcome) {
  RunInTransaction([&] { RunSteps(LevelStep::ConfirmStart, LevelStep::ReportStart, outcome); });
}

void CancelAttempt(Attempt& attempt) {
  const bool stored = RunInTransaction([&] {
    ReturnLife(attempt);
    RunStep(LevelStep::RestoreCrowns, LevelOutcome(attempt));
  });
  if (stored) attempt.HasTakenLife = false;
}

void OnLevelLost(const LevelOutcome& outcome) {
  *LevelBuilder::LastLevel = {};
  RunInTransaction([&] {
    LevelOutcome fullOutcome = outcome;
    AddEarlierProgress(fullOutcome);
    ResetGamePlayCrash();
    RunStep(LevelStep::LoseCrowns, fullOutcome);
    RunStep(LevelStep::ReportLoss, fullOutcome);
  });
}

void OnLevelExited(const LevelOutcome& outcome) {
  RunInTransaction([&] { RunStep(LevelStep::NotifyLoss, outcome); });
}

// --- Winning ---

void SavePendingWin(LevelOutcome& outcome) {
  const bool stored = RunInTransaction([&] {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyPendingWin, SerializeWin(outcome));
    RunStep(LevelStep::SavePendingWin, outcome);
    ReturnLife(outcome);
  });
  if (stored) outcome.HasTakenLife = false;
}

void FinishWin(LevelOutcome& outcome) {
  AddEarlierProgress(outcome);
  LogManager::Debug(LogTags::WinDialog, "Won Level:{0} Score:{1} Stars:{2} Name:{3}", outcome.LevelNo,
                    outcome.Score, outcome.Stars, outcome.Name);
  const bool advancesToNextLevel = AdvancesToNextLevel(outcome);
  *LevelBuilder::LastLevel = {};
  const bool stored = RunInTransaction([&] {
    ReturnLife(outcome);
    RunSteps(LevelStep::ResetTries, LevelStep::GrantBoosters, outcome);
    SimpleDbPropertyDao::Instance()->DeleteByKey(KeyPendingWin);
  });
  if (!stored) {
    pendingWin = outcome;  // the map tries again (FinishPendingWin)
    return;
  }
  if (advancesToNextLevel) LevelBuilder::LastLevel->Won(outcome.Stars);
  pendingWin = std::nullopt;
  outcome.HasTakenLife = false;
  engine::RunGuarded(context, [&] { RunSteps(LevelStep::SendWin, LevelStep::NotifyWin, outcome); });
}

bool HasPendingWin() { return FindPendingWin().has_value(); }

void FinishPendingWin() {
  std::optional<LevelOutcome> win = FindPendingWin();
  if (!win) return;
  // Discards the win if it belongs to another account. If the player had no account when they won, the win
  // belongs to the current account.
  if (win->UserId != 0 && win->UserId != UserIdHelper::Instance()->UserId) {
    pendingWin = std::nullopt;
    return SimpleDbPropertyDao::Instance()->DeleteByKey(KeyPendingWin);
  }
  // A win that is only in the database was stored before the remaining moves earned their points.
  const bool hasFinalScore = pendingWin->has_value();
  if (!hasFinalScore) win->SetScore(std::max(1, win->Score + win->MovesLeft * Level::SkipRocketScore));
  FinishWin(*win);
}

}  // namespace game
