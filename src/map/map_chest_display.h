// A chest on the map: it collects, and then it can be opened.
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

// Base of the level chest and the star chest.
class MapChestDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnPause(bool paused) override;

  // Shows how things stand.
  virtual void UpdateDisplay() = 0;

  // Runs once at the next tap, before anything else.
  void SetClickOnceCallback(std::function<void()> action) { _clickOnceCallback = std::move(action); }
  // Darkens the map after so many seconds and points at the chest, until it is tapped; then the action runs.
  void PointOut(const engine::Template& tutorial, float delay, std::function<void()> onTapped);

  engine::Link<MapChestButton> OpenButton;
  engine::Link<engine::Node> OpenContent, CollectContainer;  // its two looks
  engine::Link<engine::Sprite> OuterGlow;
  engine::Link<engine::Effect> OpenParticle;

 protected:
  // The chest was tapped: shows what is in it, or what it waits for.
  virtual void OnClick() = 0;
  bool IsOpen() const { return _currentState == MapChestState::Open; }
  void ChangeLook(MapChestState state);
  // For a moment, or as long as the chest is open.
  void Glow(bool stays);

 private:
  MapChestState _currentState = MapChestState::Initial;
  std::function<void()> _clickOnceCallback;
};

}  // namespace game
