// Reports the start and the end of each level, and the boosters used in it, to analytics and statistics
// services.
#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "analytics/fps_meter.h"
#include "analytics/level_times.h"
#include "analytics/statistics_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/booster_catalogue.h"
#include "data/user_id_helper.h"
#include "levels/item_types.h"

namespace game {
namespace {

using std::to_string;

// Adds the frame rates of the current level. If no level is open, the frame rates stay empty. This happens
// when a pending win is reported (see FinishPendingWin).
void FillFrameRates(JsonLevelEndData& data) {
  const Level* level = LevelBuilder::ActiveLevel();
  const FpsMeter* meter = level ? level->Host().Get<FpsMeter>() : nullptr;
  if (!meter) return;
  data.min_fps = to_string(meter->MinFps());
  data.avg_fps = to_string(meter->AverageFps());
  data.max_fps = to_string(meter->MaxFps());
  data.under_50_fps = meter->SlowFrameCount();
}

JsonLevelEndData MakeReport(const LevelOutcome& outcome) {
  JsonLevelEndData data;
  data.gameplay_id = outcome.GameId;  // no level is open when a pending win is reported
  data.user_id = to_string(UserIdHelper::Instance()->UserId);  // may have changed since the level started
  data.level = outcome.IsLeague() ? -outcome.LevelNo : outcome.LevelNo;
  data.level_max = outcome.HighestLevel + 1;
  data.level_name = outcome.Name;
  data.number_of_ego_shown = outcome.OffersShown;
  data.user_score = outcome.Score;
  data.moves_given = outcome.MovesAtStart;
  data.moves_made = outcome.MovesMade;
  data.duration = outcome.Duration;
  data.cl_stage = outcome.LeagueStage;
  data.data.inventory.FillInventoryData();
  data.data.FillExtraData();
  FillFrameRates(data);
  return data;
}

// `type`: see IEventStatistics::OnLevelEnter.
void ReportLevelEnter(const char* type) {
  StatisticsManager::Notify(&IEventStatistics::OnLevelEnter, "LevelEnter",
                            to_string(LevelBuilder::OpenedAttempt->LevelNo), type);
}

const auto retrySubscription = LevelBuilder::LevelRetried.Subscribe(
    [](bool spentAllMoves) { ReportLevelEnter(spentAllMoves ? "1" : "2"); });

// Reports that the game was closed during the level.
struct QuitReport : engine::Component {
  void OnQuit() override { ReportLevelEnter("3"); }
};

void ReportStart(const LevelOutcome& outcome) {
  if (Level* level = LevelBuilder::ActiveLevel()) {
    level->Host().GetOrAdd<FpsMeter>();  // measures the frame rates for the report at the end of the level
    level->Host().GetOrAdd<QuitReport>();
  }
  EventSender::SendLevelStartEvent(outcome.LevelNo, outcome.StartType, outcome.Name);
}
const LevelListener startListener{LevelStep::ReportStart, ReportStart};

void ReportWin(const LevelOutcome& outcome) {
  if (outcome.IsTest) return;
  AttributionEventHelper::SendLevelEndEvent(outcome.LevelNo);
  JsonLevelEndData data = MakeReport(outcome);
  const bool isFirstWin = outcome.OldScore == 0;
  if (isFirstWin) data.level_max = outcome.LevelNo;  // the service expects this even in the league
  data.result = outcome.Stars;
  EventSender::SendLevelEndEvent(data);
}
const LevelListener winListener{LevelStep::ReportWin, ReportWin};

void ReportLoss(const LevelOutcome& outcome) {
  JsonLevelEndData data = MakeReport(outcome);
  data.result = outcome.GaveUp ? -1 : 0;
  EventSender::SendLevelEndEvent(data);
}
const LevelListener lossListener{LevelStep::ReportLoss, ReportLoss};

// --- Statistics services ---

void NotifyWin(const LevelOutcome& outcome) {
  const LevelTimes times(outcome.ReadyTime, outcome.EndTime);
  StatisticsManager::Notify(&IEventStatistics::OnLevelWin, "LevelWin", to_string(outcome.LevelNo),
                            to_string(outcome.Score), to_string(outcome.Stars), to_string(outcome.MovesLeft),
                            to_string(outcome.MovesBought), times.Time, times.PlayDate, times.PlayHours);
}
const LevelListener winStatistics{LevelStep::NotifyWin, NotifyWin};

void NotifyLoss(const LevelOutcome& outcome) {
  const LevelTimes times(outcome.ReadyTime, outcome.EndTime);
  StatisticsManager::Notify(&IEventStatistics::OnLevelLose, "LevelLose", to_string(outcome.LevelNo),
                            to_string(outcome.MovesBought), times.Time, times.PlayDate, times.PlayHours);
}
const LevelListener lossStatistics{LevelStep::NotifyLoss, NotifyLoss};

// --- Boosters ---

void ReportTool(const Level& level, std::string_view name) {
  StatisticsManager::Notify(&IEventStatistics::OnUseTool, "UseTool", to_string(level.Attempt.LevelNo),
                            std::string(name), "1");
}

void ReportSpecialItems(const Level& level, const LevelBuilder::SelectedItems& items) {
  for (const ItemType type : items.Paid) ReportTool(level, Name(type));
}
const auto itemSubscription = LevelBuilder::SpecialItemsRequested.Subscribe(ReportSpecialItems);

// Called for special items that the player chose before the level, too. The statistics services already know
// these from ReportSpecialItems.
void ReportBooster(const Level& level, InventoryItemType booster) {
  EventSender::SendBoosterUse(std::string(Name(booster)));
  if (!FindBooster(booster)->IsPiece()) ReportTool(level, Name(booster));
}
const auto boosterSubscription = Level::BoosterSpent.Subscribe(ReportBooster);

}  // namespace
}  // namespace game
