#include "map/level_button_animation_controller.h"

#include "engine/effect.h"
#include "engine/fields.h"
#include "map/crown_display.h"
#include "map/level_button.h"
#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<LevelButtonAnimationController> registered{"LevelButtonAnimationController"};
}

void LevelButtonAnimationController::Describe(engine::Fields& fields) {
  fields("Button", Button);
  fields("CrownParticles", CrownParticles);
  fields.Action("StartParticles", [this] { StartParticles(); });
  fields.Action("ChangeLevelText", [this] { Button->UpdateLevelButtonText(true); });
  fields.Action("StartCrownParticles", [this] { StartCrownParticles(); });
}

void LevelButtonAnimationController::StartParticles() {
  Button->CurrentParticle->Play();
  AudioManager::Play(AudioTag::UiLevelUnlock, PlayMode::Frame);
}

void LevelButtonAnimationController::StartCrownParticles() {
  if (CrownDisplay::GetCrownStage() == 0) return;
  Button->UpdateCrownStage(true);
  const int previousCrowns = CrownDisplay::GetPreviousCrownStage();
  if (previousCrowns < 3) CrownParticles[previousCrowns == 0 ? 0 : 1]->Play();
}

}  // namespace game
