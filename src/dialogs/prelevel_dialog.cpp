#include "dialogs/prelevel_dialog.h"

#include <utility>

#include "board/level_builder.h"
#include "cash/cash_comfig_help.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/once_data_helper.h"
#include "dialogs/level_title.h"
#include "dialogs/out_of_lives_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/template.h"
#include "map/crown_display.h"
#include "play/prelevel_tutorial.h"
#include "play/tutorial_manager.h"
#include "social/friends/high_scores_panel.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<PrelevelDialog> registered{"PrelevelDialog"};

constexpr int TutorialLevel = 7;

}  // namespace

void PrelevelDialog::Describe(engine::Fields& fields) {
  BoosterSelectDialog::Describe(fields);
  fields("TitleLabel", TitleLabel);
  fields("CrownDisplay", CrownDisplay);
  fields("Tutorial", Tutorial);
  fields.Action("OnPlayClick", [this] { OnPlayClick(); });
}

void PrelevelDialog::DialogCreated() {
  BoosterSelectDialog::DialogCreated();
  LatestSelectedItems->clear();
  CrownDisplay->PrepareCrown(game::CrownDisplay::GetCrownStage());
}

void PrelevelDialog::SetContent(int levelNo, std::function<void()> onComplete) {
  _levelNo = levelNo;
  _onComplete = std::move(onComplete);
  ChosenLevel = levelNo;
  TitleLabel->SetText(LevelTitle(levelNo));
  _shouldDisplayTutorial = ShouldDisplayTutorial();
  if (_shouldDisplayTutorial) OnceDataHelper::Instance()->CompleteKey(KeyTutorialPrelevel);
  InitBoosters();
  HighScoresPanel::Show(Host(), levelNo, HighScoresPanel::Type::Prelevel);
}

bool PrelevelDialog::ShouldDisplayTutorial() const {
  return Tutorial && std::exchange(*TutorialManager::ShouldDisplayPrelevelTutorial, false) &&
         _levelNo == TutorialLevel && !OnceDataHelper::Instance()->IsCompleted(KeyTutorialPrelevel);
}

void PrelevelDialog::PlayedIn() {
  if (!std::exchange(_shouldDisplayTutorial, false)) return;
  DisableColliders();
  Tutorial->Copy(&Host()).Get<PrelevelTutorial>()->Init(*this);
}

void PrelevelDialog::OnPlayClick() {
  if (_started) return;
  if (LifeStatusHelper::Instance()->CurrentLifeData().LivesCount < 1) return OfferLives();
  _started = true;
  LatestSelectedItems = PopulateSelectedSpecialItems();
  LevelBuilder::CurrentLevelNo = _levelNo;
  LevelBuilder::LevelStartType = LevelBuilder::LevelStart_Map;
  TessarySceneManager::Load(Scenes::GamePlay);
}

// This dialog waits below and comes back.
void PrelevelDialog::OfferLives() const {
  if (CashComfigHelp::IsCash) {
    DialogManager::Instance()->ShowDialog("OutOfLiivesInCashMapDialog");
    return;
  }
  OutOfLivesDialog::RefillStatus = "play";
  OutOfLivesDialog::CreateAndShowOutOfLivesDialog([] { OutOfLivesDialog::RefillStatus->clear(); });
}

// Closed without playing.
void PrelevelDialog::OnDialogClosed() {
  ChosenLevel = -1;
  LevelBuilder::LevelStartType = LevelBuilder::LevelStart_Map;
  LatestSelectedItems->clear();
  if (_onComplete) _onComplete();
}

}  // namespace game
