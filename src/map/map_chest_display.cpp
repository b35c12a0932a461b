#include "map/map_chest_display.h"

#include <utility>

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/visual_tweens.h"
#include "map/map_chest_button.h"
#include "shell/sorting_tools.h"
#include "shell/toast_manager.h"

namespace game {
namespace {

const engine::Register<MapChestButton> registeredButton{"MapChestButton"};

constexpr float DepthInFront = -11, Depth = -1;
constexpr int OrderInFront = 500;

}  // namespace

void MapChestDisplay::Describe(engine::Fields& fields) {
  fields("OpenButton", OpenButton);
  fields("OpenContent", OpenContent);
  fields("CollectContainer", CollectContainer);
  fields("OuterGlow", OuterGlow);
  fields("OpenParticle", OpenParticle);
  fields.Action("OnClick", [this] { OnClick(); });
}

void MapChestDisplay::OnPause(bool paused) {
  if (!paused) UpdateDisplay();
}

void MapChestDisplay::OnClick() {
  if (const auto action = std::exchange(_clickOnceCallback, nullptr)) action();
  ToastManager::Say("ComingSoon");
}

void MapChestDisplay::BringToFront(bool front) {
  engine::Node& button = OpenButton->Host();
  button.SetPosition({button.Position().x, button.Position().y, front ? DepthInFront : Depth});
  SortingTools::IncreaseSortingLayer(Host(), Host().Layer, front ? OrderInFront : -OrderInFront);
}

void MapChestDisplay::ChangeLook(MapChestState state) {
  if (std::exchange(_currentState, state) == state) return;
  const bool open = state == MapChestState::Open;
  ResetOpenAnimations();
  OpenButton->CanBeAnimated = !open;
  OpenContent->SetActive(open);
  CollectContainer->SetActive(!open);
  if (open) PlayGlowAnimation(true);
}

void MapChestDisplay::ResetOpenAnimations() {
  engine::KillTweens(*OuterGlow);
  engine::KillTweens(Host());
  OuterGlow->Host().SetActive(false);
  Host().SetScale(1);
}

void MapChestDisplay::PlayGlowAnimation(bool looping) {
  engine::KillTweens(*OuterGlow);
  OuterGlow->Host().SetActive(true);
  OuterGlow->Color.A = 1;
  if (!looping) {
    engine::FadeTo(*OuterGlow, 0, 0.35f);
    return;
  }
  for (engine::Tween breath : {engine::FadeTo(*OuterGlow, 0.4f, 0.6f), engine::ScaleTo(Host(), 0.9f, 0.6f)})
    breath.SetEase(engine::Ease::OutSine).SetRepeats(-1, engine::Repeat::BackAndForth);
}

}  // namespace game
