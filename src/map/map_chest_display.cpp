#include "map/map_chest_display.h"

#include <utility>

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/template.h"
#include "engine/visual_tweens.h"
#include "map/map_chest_button.h"
#include "play/map_tutorial.h"

namespace game {
namespace {

const engine::Register<MapChestButton> registeredButton{"MapChestButton"};

// Position, angle and swing of the arrow, which points down at the chest.
constexpr engine::Vec3 ArrowOffset{0, 2.3f, 0};
constexpr float ArrowAngle = 180, ArrowSwing = -0.46f;

}  // namespace

void MapChestDisplay::Describe(engine::Fields& fields) {
  fields("OpenButton", OpenButton);
  fields("OpenContent", OpenContent);
  fields("CollectContainer", CollectContainer);
  fields("OuterGlow", OuterGlow);
  fields("OpenParticle", OpenParticle);
  fields.Action("OnClick", [this] {
    const std::function<void()> clickOnceCallback = std::exchange(_clickOnceCallback, nullptr);
    if (clickOnceCallback) clickOnceCallback();
    OnClick();
  });
}

void MapChestDisplay::OnPause(bool paused) {
  if (!paused) UpdateDisplay();
}

void MapChestDisplay::ShowTutorial(const engine::Template& tutorialTemplate, float delay,
                                   std::function<void()> onTapped) {
  const engine::Ref<MapTutorial> tutorial = tutorialTemplate.Instantiate().Get<MapTutorial>();
  tutorial->Init("", [this, onTapped = std::move(onTapped)] {
    MapTutorial::BringToFront(Host(), false);  // restores the drawing order
    onTapped();
  });
  MapTutorial::BringToFront(Host(), true);
  SetClickOnceCallback([tutorial] {
    if (tutorial) tutorial->Remove(false);
  });
  engine::CallLater(*this, delay, [this, tutorial] {
    if (!tutorial) return;
    tutorial->FadeInBackground();
    tutorial->ShowArrow(Host(), ArrowOffset, ArrowAngle, ArrowSwing);
  });
}

void MapChestDisplay::SetState(MapChestState state) {
  if (_currentState == state) return;
  _currentState = state;
  const bool isOpen = state == MapChestState::Open;
  OpenButton->CanBeAnimated = !isOpen;
  OpenContent->SetActive(isOpen);
  CollectContainer->SetActive(!isOpen);
  OuterGlow->Host().SetActive(false);
  if (isOpen) Glow(true);
}

void MapChestDisplay::Glow(bool isPermanent) {
  engine::KillTweens(*OuterGlow);
  OuterGlow->Host().SetActive(true);
  OuterGlow->Color.A = 1;
  if (!isPermanent) engine::FadeTo(*OuterGlow, 0, 0.35f);
}

}  // namespace game
