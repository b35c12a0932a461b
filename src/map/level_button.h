// The button on the map that opens the next level.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Animator;
class Effect;
class Label;
}  // namespace engine

namespace game {

class CrownDisplay;
class MapManager;

class LevelButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Sets the level that the button opens.
  void PrepareButton(int levelNo, MapManager& mapManager);
  // Show the button's level and the player's crowns. If `includesLastWin` is false, both are shown as they
  // were before the last win.
  void UpdateLevelButton(bool includesLastWin);
  void UpdateLevelButtonText(bool includesLastWin);
  void UpdateCrownStage(bool includesLastWin);
  virtual std::string GetButtonText(int level) const;
  // Plays the animation for a newly unlocked level, which also updates the number and the crowns
  // (LevelButtonAnimationController).
  void PlayButtonAnimation();
  // Opens the level's PrelevelDialog. After the last level, tells the player that there are no more.
  virtual void OnLevelButtonClick();

  engine::Link<engine::Label> LevelButtonText;
  engine::Link<engine::Animator> CurrentAnimator, CurrentCrownAnimator;
  engine::Link<engine::Effect> CurrentParticle;
  engine::Link<game::CrownDisplay> CrownDisplay;

 private:
  engine::Ref<MapManager> _mapManager;
  int _levelNo = 0;
};

}  // namespace game
