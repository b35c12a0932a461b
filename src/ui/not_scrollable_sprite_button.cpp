#include "ui/not_scrollable_sprite_button.h"

#include "ui/audio_manager.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {
const engine::Register<NotScrollableSpriteButton> registered{"NotScrollableSpriteButton"};
}

void NotScrollableSpriteButton::Describe(engine::Fields& fields) {
  SpriteButton::Describe(fields);
  fields("OnClick", OnClick);
}

void NotScrollableSpriteButton::ButtonDown() {
  SpriteButton::ButtonDown();
  VerticalScrollController::InvalidateScrolls();
}

void NotScrollableSpriteButton::ButtonUp(bool validClick) {
  SpriteButton::ButtonUp(validClick);
  VerticalScrollController::InvalidateScrolls();
}

void NotScrollableSpriteButton::PerformAction() {
  if (!OnClick) return;
  AudioManager::Play(AudioTag::UiClick, PlayMode::Multiple);
  OnClick();
}

}  // namespace game
