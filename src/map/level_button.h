// The button on the map that leads into the next level.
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

  // The level that it leads into.
  void PrepareButton(int levelNo, MapManager& mapManager);
  // Shows that level and the player's crowns, or what there was before the last win.
  void UpdateLevelButton(bool forceCurrentLevel);
  void UpdateLevelButtonText(bool forceCurrentLevel);
  void UpdateCrownStage(bool forceCurrentLevel);
  virtual std::string GetButtonText(int level) const;
  // The next level is unlocked.
  void PlayButtonAnimation();
  // Opens the dialog before the level; behind the last level, says that there are no more.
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
