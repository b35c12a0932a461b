#include "map/map_animation.h"

#include <utility>

#include "engine/routine.h"
#include "engine/tween.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "shell/task.h"
#include "ui/dialog_manager.h"

namespace game {

namespace {

constexpr float DialogDelay = 0.1f;  // seconds; enough for the player's tap to open its dialog

engine::Routine WaitForDialogs(MapAnimation::Completion onComplete) {
  co_await engine::Seconds(DialogDelay);
  co_await engine::Until([] { return !DialogManager::AreThereActiveDialogs(); });
  onComplete(true);
}

}  // namespace

void MapAnimation::EnableTaps() { MapManager::Instance()->CurrentNewMapAnimationController->EnableTaps(); }

std::function<void()> MapAnimation::EnableTaps(Completion onComplete) {
  EnableTaps();
  return [onComplete] { onComplete(true); };
}

std::function<void()> MapAnimation::EnableTapsUntilDialogsClose(Completion onComplete) {
  EnableTaps();
  return [onComplete] { StartTask(WaitForDialogs(onComplete)); };
}

void MapAnimation::RunLater(float seconds, std::function<void()> action) {
  engine::CallLater(*MapManager::Instance(), seconds, std::move(action));
}

}  // namespace game
