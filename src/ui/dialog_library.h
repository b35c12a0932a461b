// The dark overlay between a scene and its dialogs.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"
#include "engine/tween.h"

namespace engine {
class Mesh;
}

namespace game {

// Shows and hides the dark overlay behind dialogs. Each scene with dialogs has one DialogLibrary. While the
// scene is fully dimmed, its endless animations pause (engine/backdrop.h).
class DialogLibrary : public engine::Component, public engine::SingleInstance<DialogLibrary> {
 public:
  static constexpr float FadeDuration = 0.12f;

  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Fades the dark overlay in, unless it is already visible.
  void ShowDialogBackground(bool lighter = false, float seconds = FadeDuration, float delay = 0);
  void ShowDialogBackgroundFast();
  void DarkenBackground();
  void HideDialogBackground();

  engine::Link<engine::Mesh> DialogBackground;

 private:
  void FadeTo(float alpha, float seconds, float delay = 0);
  void SetAlpha(float alpha);
  engine::Tween _backgroundFadeTween;
  engine::Hold _backdropHold;
  bool _isBackgroundActive = false;
};

}  // namespace game
