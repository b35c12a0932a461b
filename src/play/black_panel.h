// The dark sheet between the level and the open settings.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/tween.h"

namespace engine {
class Box;
class Mesh;
}  // namespace engine

namespace game {

// One for each gameplay scene. As long as it is shown, nothing behind it can be touched.
class BlackPanel : public engine::Component, public engine::SingleInstance<BlackPanel> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override { HidePanelFast(); }

  void ShowPanel();
  void HidePanel();
  void HidePanelFast();

  engine::Link<engine::Mesh> CurrentBlackwindow;
  engine::Link<engine::Box> CurrentCollider;

 private:
  void Fade(float alpha);
  engine::Tween _backgroundFadeTween;
};

}  // namespace game
