#include "board/level_outcome.h"

#include <algorithm>
#include <optional>

#include "app/focus_listener.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/database_manager.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/record.h"
#include "league/champions_league_helper.h"
#include "levels/item_types.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr const char* edge = "LevelOutcome";

struct Listener {
  LevelStep Step;
  LevelListener::Call Tell;
};

// Filled by static initialisers, before main().
std::vector<Listener>& Listeners() {
  static std::vector<Listener> all;
  return all;
}

// If a listener fails, its changes are rolled back and the others still run. Only a database error stops all
// of them.
void Tell(const Listener& listener, const LevelOutcome& outcome) {
  try {
    Transaction own(*DatabaseManager::Instance());
    listener.Tell(outcome);
    own.Commit();
  } catch (const SqliteException&) {
    throw;
  } catch (const std::exception& error) {
    engine::ReportFailure(edge, error.what());
  }
}

void TellSteps(LevelStep first, LevelStep last, const LevelOutcome& outcome) {
  for (const Listener& listener : Listeners()) {
    const LevelStep step = listener.Step;
    const bool isRecord = step >= LevelStep::TellAttribution && step <= LevelStep::FillStarChest;
    if (step >= first && step <= last && !(isRecord && outcome.IsTest)) Tell(listener, outcome);
  }
}

// Stores all of the changes or none. Returns whether they were stored.
template <class Changes>
bool StoreTogether(Changes changes) {
  return engine::Guarded(edge, [&] {
    Transaction together(*DatabaseManager::Instance());
    changes();
    together.Commit();
  });
}

// Takes a life. Returns false if the number of lives stays the same, as with unlimited lives.
bool TakeLife() {
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  const int before = lives.CurrentLifeData().LivesCount;
  lives.UseLife();
  return lives.GetNumberOfLives() < before;
}

// Called when an attempt ends without costing a life.
void ReturnLife(const Attempt& attempt) {
  if (attempt.StakesLife) LifeStatusHelper::Instance()->IncreaseLife(false);
  FocusListener::ResetGamePlayCrash();
}

// --- The kept win ---

// A win that couldn't be stored. Kept until the program ends.
engine::PerRun<std::optional<LevelOutcome>> keptWin;

// The members that are stored in a kept win, by name.
constexpr auto keptMembers = [](auto& fields, auto& outcome) {
  fields("Game", outcome.GameId);
  fields("User", outcome.UserId);
  fields("Level", outcome.LevelNo);
  fields("Name", outcome.Name);
  fields("IsTest", outcome.IsTest);
  fields("Stage", outcome.Stage);
  fields("Score", outcome.Score);
  fields("StarScores", outcome.StarScores);
  fields("MovesGiven", outcome.MovesGiven);
  fields("MovesMade", outcome.MovesMade);
  fields("MovesLeft", outcome.MovesLeft);
  fields("MovesBought", outcome.MovesBought);
  fields("Offers", outcome.Offers);
  fields("Duration", outcome.Duration);
  fields("Ready", outcome.ReadyTime);
  fields("End", outcome.EndTime);
};

std::string Written(const LevelOutcome& outcome) {
  engine::RecordWriter writer;
  keptMembers(writer, outcome);
  engine::Value goals = engine::Value::Object();
  for (const Goal& goal : outcome.Goals) goals.Set(std::string(Name(goal.Type)), goal.TotalCount);
  writer("Goals", goals);
  return writer.Text();
}

LevelOutcome ReadKept(const std::string& text) {
  const engine::Value written = engine::Value::Parse(text);
  engine::Record record(written, "KeptWin");
  LevelOutcome outcome;
  keptMembers(record, outcome);
  for (const auto& [kind, count] : written["Goals"].Members())
    if (ItemType type; engine::ReadField(engine::Value(kind), type))
      outcome.Goals.emplace_back(type, int(count.AsNumber())).Count = 0;
  return outcome;
}

std::optional<LevelOutcome> FindKeptWin() {
  if (*keptWin) return *keptWin;
  const auto text = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyKeptWin);
  if (!text) return {};
  std::optional<LevelOutcome> found;
  if (!engine::Guarded(edge, [&] { found = ReadKept(*text); }))
    engine::Guarded(edge, [] { SimpleDbPropertyDao::Instance()->DeleteByKey(KeyKeptWin); });
  return found;
}

// Whether the player moves on to the next level on the map: after the first win of a level, and after each
// stage of the league.
bool MovesOn(const LevelOutcome& outcome) {
  if (outcome.IsTest) return false;
  if (outcome.IsLeague()) return ChampionsLeagueHelper::IsInChampionsLeague();
  return outcome.OldScore == 0 && outcome.LevelNo >= outcome.HighestLevel;
}

void ReadPlayer(LevelOutcome& outcome) {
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

LevelListener::LevelListener(LevelStep step, Call call) {
  std::vector<Listener>& all = Listeners();
  const auto later = std::ranges::upper_bound(all, step, {}, &Listener::Step);
  all.insert(later, {step, call});
}

// --- Starting and losing ---

// If the disk is full, the level starts without costing a life.
bool LevelStarted(const Attempt& attempt) {
  bool tookLife = false;
  const bool stored = StoreTogether([&] {
    tookLife = TakeLife();
    FocusListener::SetGamePlayCrash();
    TellSteps(LevelStep::StakeCrowns, LevelStep::StakeCrowns, LevelOutcome(attempt));
  });
  return stored && tookLife;
}

void LevelEntered(const LevelOutcome& outcome) {
  StoreTogether([&] { TellSteps(LevelStep::ReportStart, LevelStep::ReportStart, outcome); });
}

void LevelRefused(Attempt& attempt) {
  const bool stored = StoreTogether([&] {
    ReturnLife(attempt);
    TellSteps(LevelStep::ReturnStake, LevelStep::ReturnStake, LevelOutcome(attempt));
  });
  if (stored) attempt.StakesLife = false;
}

void LevelLost(const LevelOutcome& outcome) {
  *LevelBuilder::LastLevel = {};
  StoreTogether([&] {
    LevelOutcome told = outcome;
    ReadPlayer(told);
    FocusListener::ResetGamePlayCrash();
    TellSteps(LevelStep::LoseCrowns, LevelStep::ReportLoss, told);
  });
}

void LevelLeft(const LevelOutcome& outcome) {
  StoreTogether([&] { TellSteps(LevelStep::TellLoss, LevelStep::TellLoss, outcome); });
}

// --- Winning ---

void KeepWin(LevelOutcome& outcome) {
  const bool stored = StoreTogether([&] {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyKeptWin, Written(outcome));
    TellSteps(LevelStep::KeepWin, LevelStep::KeepWin, outcome);
    ReturnLife(outcome);
  });
  if (stored) outcome.StakesLife = false;
}

void FinishWin(LevelOutcome& outcome) {
  ReadPlayer(outcome);
  LogManager::Debug(LogTags::WinDialog, "Won Level:{0} Score:{1} Stars:{2} Name:{3}", outcome.LevelNo,
                    outcome.Score, outcome.Stars, outcome.Name);
  const bool movesOn = MovesOn(outcome);
  *LevelBuilder::LastLevel = {};
  const bool stored = StoreTogether([&] {
    ReturnLife(outcome);
    TellSteps(LevelStep::ForgetTries, LevelStep::GiveBoosters, outcome);
    SimpleDbPropertyDao::Instance()->DeleteByKey(KeyKeptWin);
  });
  if (!stored) {
    keptWin = outcome;
    return;
  }
  if (movesOn) LevelBuilder::LastLevel->Won(outcome.Stars);
  keptWin = std::nullopt;
  outcome.StakesLife = false;
  engine::Guarded(edge, [&] { TellSteps(LevelStep::SendWin, LevelStep::TellWin, outcome); });
}

bool HasKeptWin() { return FindKeptWin().has_value(); }

void FinishKeptWin() {
  std::optional<LevelOutcome> kept = FindKeptWin();
  if (!kept) return;
  // Drops the win of another account. If the player had no account when they won, the win belongs to the
  // current account.
  if (kept->UserId != 0 && kept->UserId != UserIdHelper::Instance()->UserId) {
    keptWin = std::nullopt;
    return SimpleDbPropertyDao::Instance()->DeleteByKey(KeyKeptWin);
  }
  if (!*keptWin) kept->SetScore(std::max(1, kept->Score + kept->MovesLeft * Level::SkipRocketScore));
  FinishWin(*kept);
}

}  // namespace game
