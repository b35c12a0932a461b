// The dark overlay between the level and the open settings.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/tween.h"

namespace engine {
class BoxCollider;
class Mesh;
}  // namespace engine

namespace game {

// Dark overlay between the level and the open settings. Between ShowPanel and HidePanel, nothing behind the
// overlay can be touched. One instance per gameplay scene.
class BlackPanel : public engine::Component, public engine::SingleInstance<BlackPanel> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override { HidePanelFast(); }

  void ShowPanel();
  void HidePanel();
  void HidePanelFast();

  engine::Link<engine::Mesh> CurrentBlackwindow;
  engine::Link<engine::BoxCollider> CurrentCollider;

 private:
  void Fade(float alpha);
  engine::Tween _backgroundFadeTween;
};

}  // namespace game
