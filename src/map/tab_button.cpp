#include "map/tab_button.h"

#include "engine/fields.h"
#include "engine/tween.h"
#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<TabButton> registered{"TabButton"};
}

void TabButton::Describe(engine::Fields& fields) {
  fields("SelectedContainer", SelectedContainer);
  fields("NotSelectedContainer", NotSelectedContainer);
  fields.Action("Click", [this] {
    if (OnClick) OnClick();
  });
}

void TabButton::Select(bool isSelected, bool animated) {
  SelectedContainer->SetActive(isSelected);
  NotSelectedContainer->SetActive(!isSelected);
  if (!isSelected || !animated) return;
  engine::KillTweens(Host());
  Host().SetScale(0.9f);
  engine::ScaleTo(Host(), 1, 0.2f).SetEase(engine::Ease::OutBack, 3);
  // Plays the sound only once, even if several buttons are selected in the same frame.
  AudioManager::Play(AudioTag::UiClick, PlayMode::Frame);
}

}  // namespace game
