#include "dialogs/lost_dialog.h"

#include <utility>

#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "dialogs/level_title.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "social/friends/high_scores_panel.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<LostDialog> registered{"LostDialog"};
const auto subscription = Level::AttemptLost.Subscribe(LostDialog::Show);

Scenes SceneAfterLoss(const Attempt& attempt) {
  return attempt.IsTest && !CashComfigHelp::IsCash ? Scenes::LevelLoader : Scenes::Map;
}

}  // namespace

void LostDialog::Show(Level& level) {
  auto* dialogs = DialogManager::Instance();
  if (!dialogs) return;
  const char* name = level.Attempt.IsLeague() ? "CLLostDialog" : "LostDialog";
  if (auto* dialog = dialogs->ShowDialog<LostDialog>(name, {.ShowAfterActiveIsClosed = true}))
    dialog->SetContent(level);
}

void LostDialog::Describe(engine::Fields& fields) {
  BoosterSelectDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields.Action("OnRetryClicked", [this] { OnRetryClicked(); });
}

void LostDialog::SetContent(Level& level) {
  _currentLevel = level;
  AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  TitleLabel->SetText(LevelTitle(level.Attempt));
  InitBoosters();
  HighScoresPanel::Show(Host(), level.Attempt.LevelNo, HighScoresPanel::Type::Lost);
}

void LostDialog::OnRetryClicked() {
  if (_isLeaving || !EnsureLife(OutOfLivesDialog::TryAgain)) return;
  _retry = true;
  Close();
}

void LostDialog::Close() {
  if (_retry) return BoosterSelectDialog::Close();
  if (!std::exchange(_isLeaving, true)) LeaveForMap();
}

// Leaves the level. The dialog stays on the screen until the scene is unloaded.
void LostDialog::LeaveForMap() {
  if (!_currentLevel) return TessarySceneManager::Load(Scenes::Map);
  TessarySceneManager::Load(SceneAfterLoss(_currentLevel->Attempt));
  OnLevelExited(_currentLevel->Outcome());
}

void LostDialog::OnDialogClosed() {
  auto* builder = LevelBuilder::Instance();
  if (_retry && builder) builder->RetryLevel(PopulateSelectedSpecialItems());
}

}  // namespace game
