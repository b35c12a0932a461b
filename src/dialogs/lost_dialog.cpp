#include "dialogs/lost_dialog.h"

#include <utility>

#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "data/life_status_helper.h"
#include "dialogs/level_title.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "shell/audio_manager.h"
#include "shell/log_manager.h"
#include "social/friends/high_scores_panel.h"
#include "ui/dialog_manager.h"
#include "ui/on_close_callback_dialog.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<LostDialog> registered{"LostDialog"};

Scenes SceneAfterLoss(const Attempt& attempt) {
  return attempt.IsTest && !CashComfigHelp::IsCash ? Scenes::LevelLoader : Scenes::Map;
}

}  // namespace

void LostDialog::Show(Level& level, bool shouldPlayStringer) {
  auto* dialogs = DialogManager::Instance();
  if (!dialogs) return;
  const char* name = level.Attempt.IsLeague() ? "CLLostDialog" : "LostDialog";
  if (auto* dialog = dialogs->ShowDialog<LostDialog>(name, {.ShowAfterActiveIsClosed = true}))
    dialog->SetContent(level, shouldPlayStringer);
}

void LostDialog::Describe(engine::Fields& fields) {
  BoosterSelectDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields.Action("OnRetryClicked", [this] { OnRetryClicked(); });
}

void LostDialog::SetContent(Level& level, bool shouldPlayStringer) {
  _currentLevel = level;
  if (shouldPlayStringer) AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  TitleLabel->SetText(LevelTitle(level.Attempt));
  InitBoosters();
  HighScoresPanel::Show(Host(), level.Attempt.LevelNo, HighScoresPanel::Type::Lost);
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
  if (!_currentLevel) return TessarySceneManager::Load(Scenes::Map);
  TessarySceneManager::Load(SceneAfterLoss(_currentLevel->Attempt));
  LevelLeft(_currentLevel->Outcome());
}

void LostDialog::OnDialogClosed() {
  if (_retry && LifeStatusHelper::Instance()->CurrentLifeData().LivesCount < 1) {
    OfferLives();
  } else if (_retry) {
    if (auto* builder = LevelBuilder::Instance()) builder->RetryLevel(PopulateSelectedSpecialItems());
  }
}

// Whatever becomes of that offer, the player is asked again. By then this dialog is gone.
void LostDialog::OfferLives() const {
  LogManager::Debug(LogTags::LostDialog, "User dont have any lifes left to retry the level.");
  const auto askAgain = [level = _currentLevel] {
    if (level) Show(*level, false);
  };
  if (!CashComfigHelp::IsCash)
    return OutOfLivesDialog::CreateAndShowOutOfLivesDialog(OutOfLivesDialog::TryAgain, askAgain);
  auto* dialog = DialogManager::Instance()->ShowDialog<OnCloseCallbackDialog>("OutOfLiivesInCashMapDialog");
  if (dialog) dialog->SetOnDialogClosedCallback(askAgain);
}

}  // namespace game
