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
    if (const auto action = std::exchange(_clickOnceCallback, nullptr)) action();
    OnClick();
  });
}

void MapChestDisplay::OnPause(bool paused) {
  if (!paused) UpdateDisplay();
}

void MapChestDisplay::ShowTutorial(const engine::Template& tutorial, float delay,
                                   std::function<void()> onTapped) {
  const engine::Ref<MapTutorial> shown = tutorial.Instantiate().Get<MapTutorial>();
  shown->Init("", [this, onTapped = std::move(onTapped)] {
    MapTutorial::BringToFront(Host(), false);
    onTapped();
  });
  MapTutorial::BringToFront(Host(), true);
  SetClickOnceCallback([shown] {
    if (shown) shown->Remove(false);
  });
  engine::CallLater(delay, [this, shown] {
    if (!shown) return;
    shown->FadeInBackground();
    shown->ShowArrow(Host(), ArrowOffset, ArrowAngle, ArrowSwing);
  }).SetOwner(*this);
}

void MapChestDisplay::SetState(MapChestState state) {
  if (std::exchange(_currentState, state) == state) return;
  const bool open = state == MapChestState::Open;
  OpenButton->CanBeAnimated = !open;
  OpenContent->SetActive(open);
  CollectContainer->SetActive(!open);
  OuterGlow->Host().SetActive(false);
  if (open) Glow(true);
}

void MapChestDisplay::Glow(bool isPermanent) {
  engine::KillTweens(*OuterGlow);
  OuterGlow->Host().SetActive(true);
  OuterGlow->Color.A = 1;
  if (!isPermanent) engine::FadeTo(*OuterGlow, 0, 0.35f);
}

}  // namespace game
