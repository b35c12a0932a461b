// What the map shows when it opens, step by step, before the player can go on.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/routine.h"
#include "map/map_animation.h"

namespace engine {
class Template;
}

namespace game {

class DailyBonusDisplay;
class LevelStar;
class MapManager;
class StarChestDisplay;
class TavoChestDisplay;

// Runs one step after the other. Meanwhile nothing can be tapped or swiped, except what a step shows. A step
// that fails is left out. Whatever becomes of the steps, all can be tapped again when the chain is over.
class NewMapAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // The map has opened. While a chain runs, no other one begins.
  void StartAnimationFlow();
  // The player came back to the game, there is news from the server, or a dialog has closed that the chain
  // had to wait for. What comes while another chain runs is shown after it.
  void StartAnimationFlowOnFocusIn();
  // Runs these steps.
  using Animations = std::vector<std::unique_ptr<MapAnimation>>;
  void Run(Animations animations);
  // The step that runs now shows something that can be tapped.
  void LetTap() { _clicks.Release(); }

  bool AnimationFlowInProgress = false;
  bool ShouldWaitForMapManager = false;  // the map isn't ready
  // Runs at the end of every chain.
  std::function<void()> OnAnimationCompleted;

  engine::Link<MapManager> CurrentMapManager;
  engine::Link<engine::Node> StarCollectStartPosition, LevelStarTarget;  // the way of the stars
  std::vector<engine::Link<LevelStar>> LevelStars;
  engine::Link<game::StarChestDisplay> StarChestDisplay;
  engine::Link<game::TavoChestDisplay> TavoChestDisplay;
  engine::Link<game::DailyBonusDisplay> DailyBonusDisplay;
  const engine::Template* MapTutorialReference = nullptr;

 private:
  void Begin();
  engine::Routine WaitAndRun();
  void RunDueSteps(bool isFocusedIn);
  // What may have to be shown now, in its order: when the map opens, or when the player comes back.
  Animations GetMapAnimations(bool isFocusedIn);
  void Process(int index, bool status);
  void Complete();

  engine::Hold _clicks, _pages;  // while a chain runs
  Animations _currentAnimations;
  int _lastWillProcessIndex = 0;
  int _step = 0;              // grows with every step of every chain
  bool _hasMoreNews = false;  // came while this chain was running
};

}  // namespace game
