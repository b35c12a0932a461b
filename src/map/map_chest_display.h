// A chest on the map that has to be filled before it can be opened.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Effect;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class MapChestButton;

enum class MapChestState { Initial, Collect, Open };

// Base class of the level chest and the star chest.
class MapChestDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  virtual void UpdateDisplay() = 0;

  // Sets an action that is called once, at the next tap, before anything else happens.
  void SetClickOnceCallback(std::function<void()> action) { _clickOnceCallback = std::move(action); }
  // Dims the map after `delay` seconds and points at the chest until it is tapped. Then calls `onTapped`.
  void ShowTutorial(const engine::Template& tutorialTemplate, float delay, std::function<void()> onTapped);

  engine::Link<MapChestButton> OpenButton;
  // OpenContent is visible while the chest is open, CollectContainer while it is still being filled.
  engine::Link<engine::Node> OpenContent, CollectContainer;
  engine::Link<engine::Sprite> OuterGlow;
  engine::Link<engine::Effect> OpenParticle;

 protected:
  // Called when the chest is tapped: opens it, or shows what is still needed to open it.
  virtual void OnClick() = 0;
  bool IsOpen() const { return _currentState == MapChestState::Open; }
  void SetState(MapChestState state);
  // Makes the chest glow. Unless `isPermanent` is true, the glow soon fades out.
  void Glow(bool isPermanent);

 private:
  MapChestState _currentState = MapChestState::Initial;
  std::function<void()> _clickOnceCallback;
};

}  // namespace game
