#include "dialogs/quit_dialog.h"

#include "adverts/advertising_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "engine/application.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "events/notifications.h"
#include "map/crown_display.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<QuitDialog> registered{"QuitDialog"};

void QuitGame() {
  Notifications::Prepare();
  engine::CallLater(nullptr, 0.1f, [] {
    if (auto* application = engine::Application::Instance()) application->End();
  });
}

}  // namespace

void QuitDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("BrokenHearth", BrokenHearth);
  fields("Friend", Friend);
  fields("InfoText", InfoText);
  fields("CrownRushEvent", CrownRushEvent);
  fields("CrownRushCrowns", CrownRushCrowns);
  fields.Action("YesClicked", [this] { YesClicked(); });
}

void QuitDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  if (TessarySceneManager::CurrentScene != Scenes::GamePlay) {
    BrokenHearth->SetEnabled(false);
    Friend->SetActive(true);
    return InfoText->SetTerm("QuitText");
  }
  const int crowns = CrownDisplay::GetCrownStage();
  if (crowns > 0)
    ShowCrownsAtStake(crowns);
  else
    ShowLifeAtStake();
}

void QuitDialog::ShowCrownsAtStake(int crownCount) {
  BrokenHearth->SetEnabled(false);
  InfoText->SetEnabled(false);
  CrownRushEvent->SetActive(true);
  CrownRushCrowns->PrepareCrown(crownCount);
}

// Says whether leaving the level costs a life.
void QuitDialog::ShowLifeAtStake() {
  // A level that began with unlimited lives has cost no life, even if the unlimited lives have run out since.
  const Level* level = LevelBuilder::ActiveLevel();
  const bool hasUnlimitedLives = LifeStatusHelper::Instance()->GetUnlimitedLifeTime() > 0;
  if (!hasUnlimitedLives && level && level->Attempt.HasTakenLife) return InfoText->SetTerm("Lose1Live");
  engine::Node& heart = BrokenHearth->Host();
  heart.SetPosition(heart.Position() + engine::Vec3(0, 0.06f, 0));
  InfoText->SetTerm("QuitText");
}

void QuitDialog::YesClicked() {
  const Level* level = LevelBuilder::ActiveLevel();
  if (level && level->LevelWon()) return Close();  // a won level can't be given up
  switch (TessarySceneManager::CurrentScene) {
    case Scenes::Map:
    case Scenes::Start:
    case Scenes::MapForCash:
      QuitGame();
      break;
    case Scenes::GamePlay:
      LeaveLevel();
      break;
    default:
      _loadMap = true;
  }
  Close();
}

// Gives up the level. LostDialog opens as soon as this dialog has closed.
void QuitDialog::LeaveLevel() {
  if (AdvertisingManager::CanShowInterstitialWhenCompleteLevel(
          LevelHelper::Instance()->GetHighestLevelUserWon() + 1))
    AdvertisingManager::ShowInterstitialButtonClicked("inter_level_quit");
  if (Level* level = LevelBuilder::ActiveLevel()) level->Lose(true);
}

void QuitDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_loadMap) TessarySceneManager::Load(Scenes::Map);
}

}  // namespace game
