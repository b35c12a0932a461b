#include "dialogs/prelevel_dialog.h"

#include <utility>

#include "board/level_builder.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "dialogs/level_title.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_tutorial.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/template.h"
#include "map/crown_display.h"
#include "social/friends/high_scores_panel.h"

namespace game {
namespace {
const engine::Register<PrelevelDialog> registered{"PrelevelDialog"};
}

void PrelevelDialog::Describe(engine::Fields& fields) {
  BoosterSelectDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields("CrownDisplay", CrownDisplay);
  fields("Tutorial", Tutorial);
  fields.Action("OnPlayClick", [this] { OnPlayClick(); });
}

void PrelevelDialog::DialogCreated() {
  BoosterSelectDialog::DialogCreated();
  CrownDisplay->PrepareCrown(game::CrownDisplay::GetCrownStage());
}

void PrelevelDialog::SetContent(Attempt attempt, std::function<void()> onComplete) {
  _attempt = std::move(attempt);
  _onComplete = std::move(onComplete);
  ChosenLevel = _attempt.LevelNo;
  TitleLabel->SetText(LevelTitle(_attempt));
  _shouldDisplayTutorial = ShouldDisplayTutorial();
  InitBoosters();
  HighScoresPanel::Show(Host(), _attempt.LevelNo, HighScoresPanel::Type::Prelevel);
  if (_shouldDisplayTutorial) OnceDataHelper::Instance()->CompleteKey(KeyTutorialPrelevel);
}

// Whether to explain the special items, which have just been unlocked. Players who have already won this
// level, perhaps on another phone, don't need the tutorial.
bool PrelevelDialog::ShouldDisplayTutorial() const {
  return Tutorial && _attempt.LevelNo == UnlockLevel() && !_attempt.IsLeague() &&
         LevelHelper::Instance()->GetHighestLevelUserWon() < UnlockLevel() &&
         !OnceDataHelper::Instance()->IsCompleted(KeyTutorialPrelevel);
}

void PrelevelDialog::PlayedIn() {
  if (!std::exchange(_shouldDisplayTutorial, false)) return;
  DisableColliders();
  Tutorial->Instantiate(&Host()).Get<PrelevelTutorial>()->Init(*this);
}

void PrelevelDialog::OnPlayClick() {
  if (_started) return;
  if (!EnsureLife(OutOfLivesDialog::Play)) return;
  _started = true;
  _attempt.SpecialItems = PopulateSelectedSpecialItems();
  LevelBuilder::Open(_attempt);
}

// Called if the dialog is closed without starting the level.
void PrelevelDialog::OnDialogClosed() {
  ChosenLevel = -1;
  if (_onComplete) _onComplete();
  BoosterSelectDialog::OnDialogClosed();
}

}  // namespace game
