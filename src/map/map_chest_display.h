// A chest on the map: it collects, and then it can be opened.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Effect;
class Sprite;
}  // namespace engine

namespace game {

class MapChestButton;

enum class MapChestState { Initial, Collect, Open };

// Base of the level chest and the star chest.
class MapChestDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  // Shows how things stand.
  virtual void UpdateDisplay() = 0;

  // Runs once at the next tap, before anything else.
  void SetClickOnceCallback(std::function<void()> action) { _clickOnceCallback = std::move(action); }
  // Lifts the chest above the dark of a tutorial, and puts it back.
  void BringToFront(bool front);

  engine::Link<MapChestButton> OpenButton;
  engine::Link<engine::Node> OpenContent, CollectContainer;  // its two looks
  engine::Link<engine::Sprite> OuterGlow;
  engine::Link<engine::Effect> OpenParticle;

 protected:
  virtual void OnClick();
  void ChangeLook(MapChestState state);
  // Glows once; or for as long as the chest is open, and breathes.
  void PlayGlowAnimation(bool looping);

 private:
  void ResetOpenAnimations();

  MapChestState _currentState = MapChestState::Initial;
  std::function<void()> _clickOnceCallback;
};

}  // namespace game
