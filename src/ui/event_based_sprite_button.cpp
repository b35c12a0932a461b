#include "ui/event_based_sprite_button.h"

#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<EventBasedSpriteButton> registered{"EventBasedSpriteButton"};
}

void EventBasedSpriteButton::Describe(engine::Fields& fields) {
  SpriteButton::Describe(fields);
  fields("OnClick", OnClick);
  fields("IsCloseButton", IsCloseButton);
}

void EventBasedSpriteButton::PerformAction() {
  if (!OnClick) return;
  AudioManager::Play(IsCloseButton ? AudioTag::UiClose : AudioTag::UiClick, PlayMode::Multiple);
  OnClick();
}

}  // namespace game
