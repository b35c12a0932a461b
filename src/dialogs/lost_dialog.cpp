#include "dialogs/lost_dialog.h"

#include <utility>

#include "analytics/event_sender.h"
#include "analytics/level_times.h"
#include "analytics/statistics_manager.h"
#include "app/focus_listener.h"
#include "app/tessary_scene_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "data/life_status_helper.h"
#include "devtools/level_loader_controller.h"
#include "dialogs/dialog_manager.h"
#include "dialogs/level_report.h"
#include "dialogs/on_close_callback_dialog.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "events/crown_rush_event_manager.h"
#include "shell/audio_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<LostDialog> registered{"LostDialog"};

Scenes SceneAfterLoss() {
  if (CashComfigHelp::IsCash) return Scenes::MapForCash;
  return LevelLoaderController::IsTestLevel() ? Scenes::LevelLoader : Scenes::Map;
}

}  // namespace

void LostDialog::Show(Level& level, bool quit, bool shouldPlayStringer) {
  auto* dialogs = DialogManager::Instance();
  if (!dialogs) return;
  const char* name = LevelBuilder::LastLevel->IsClLevel ? "CLLostDialog" : "LostDialog";
  if (auto* dialog = dialogs->ShowDialog<LostDialog>(name, {.ShowAfterActiveIsClosed = true}))
    dialog->SetContent(level, quit, shouldPlayStringer);
}

void LostDialog::Describe(engine::Fields& fields) {
  BoosterSelectDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields.Action("OnRetryClicked", [this] { OnRetryClicked(); });
}

void LostDialog::DialogCreated() {
  BoosterSelectDialog::DialogCreated();
  LevelBuilder::LastLevel->Reset();
  LatestSelectedItems->clear();
  FocusListener::ResetGamePlayCrash();
  CrownRushEventManager::LevelLost();
}

void LostDialog::SetContent(Level& level, bool quit, bool shouldPlayStringer) {
  _currentLevel = level;
  if (shouldPlayStringer) AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  TitleLabel->SetText(PlayedLevelTitle(level));
  InitBoosters();
  _levelEndData = ReportLevelEnd(level);
  _levelEndData.result = quit ? -1 : 0;
  _levelEndData.moves_made = level.MovesUserPerformed() - level.MovesLeftBeforeWin;
}

void LostDialog::OnRetryClicked() {
  if (_left) return;
  _retry = true;
  Close();
}

void LostDialog::Close() {
  if (_retry) return BoosterSelectDialog::Close();
  if (!std::exchange(_left, true)) LeaveForMap();
}

// The dialog stays on the screen until the scene goes.
void LostDialog::LeaveForMap() {
  TessarySceneManager::Load(SceneAfterLoss());
  EventSender::SendLevelEndEvent(_levelEndData);
  if (!_currentLevel) return;
  const LevelTimes times(*LevelBuilder::startLevelTime, engine::Clock::Current().LocalSeconds());
  StatisticsManager::Tell(&IEventStatistics::OnLevelLose, "LevelLose", std::to_string(_currentLevel->LevelNo),
                          std::to_string(_currentLevel->LevelIncreasedMoveCount), times.Time, times.PlayDate,
                          times.PlayHours);
}

void LostDialog::OnDialogClosed() {
  if (_retry && LifeStatusHelper::Instance()->CurrentLifeData().LivesCount < 1) {
    OfferLives();
  } else if (_retry) {
    LatestSelectedItems = PopulateSelectedSpecialItems();
    if (auto* builder = LevelBuilder::Instance()) builder->RetryLevel();
  }
  EventSender::SendLevelEndEvent(_levelEndData);
}

// Whatever becomes of that offer, the player is asked again. By then this dialog is gone.
void LostDialog::OfferLives() const {
  OutOfLivesDialog::RefillStatus = "tryagain";
  LogManager::Debug(LogTags::LostDialog, "User dont have any lifes left to retry the level.");
  const auto askAgain = [level = _currentLevel] {
    OutOfLivesDialog::RefillStatus->clear();
    if (level) Show(*level, false, false);
  };
  if (!CashComfigHelp::IsCash) return OutOfLivesDialog::CreateAndShowOutOfLivesDialog(askAgain);
  auto* dialog = DialogManager::Instance()->ShowDialog<OnCloseCallbackDialog>("OutOfLiivesInCashMapDialog");
  if (dialog) dialog->SetOnDialogClosedCallback(askAgain);
}

}  // namespace game
