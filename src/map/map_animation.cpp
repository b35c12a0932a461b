#include "map/map_animation.h"

#include <utility>

#include "engine/tween.h"
#include "map/map_manager.h"
#include "shell/constants.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button_listener.h"

namespace game {

std::function<void()> MapAnimation::LetTap(Completion onComplete) {
  SpriteButtonListener::Enable(true);
  return [onComplete] {
    SpriteButtonListener::Enable(false);
    onComplete(true);
  };
}

engine::Routine MapAnimation::WaitForDialogs(Completion onComplete) {
  co_await engine::Seconds(Constants::PointOneSecond);
  co_await engine::Until([] { return !DialogManager::AreThereActiveDialogs(); });
  SpriteButtonListener::Enable(false);
  onComplete(true);
}

void MapAnimation::Later(float seconds, std::function<void()> action) {
  engine::CallLater(seconds, std::move(action)).SetTarget(*MapManager::Instance());
}

}  // namespace game
