// Shows what is new when the map opens, step by step, before the player can continue.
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

// Runs a chain of steps, one after the other. Meanwhile, the player can only tap what a step shows. A step
// that fails is skipped. At the end of the chain, everything can be tapped again.
class NewMapAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Shows what is new. Called when the map has opened. Does nothing while a chain is running.
  void StartAnimationFlow();
  // Called when there may be news to show: the game has returned to the foreground, the server has sent
  // something, or a dialog that delayed the news has closed. If a chain is already running, the news is shown
  // after it.
  void StartAnimationFlowOnFocusIn();
  // Steps of a chain, in the order in which they run. Run starts a chain with the given steps.
  using Animations = std::vector<std::unique_ptr<MapAnimation>>;
  void Run(Animations animations);
  // Called when the current step shows something that can be tapped.
  void EnableTaps() { _clickBlocker.Release(); }

  bool AnimationFlowInProgress = false;
  bool ShouldWaitForMapManager = false;  // true until the map is ready
  // Called at the end of every chain of steps.
  std::function<void()> OnAnimationCompleted;

  engine::Link<MapManager> CurrentMapManager;
  engine::Link<engine::Node> StarCollectStartPosition, LevelStarTarget;  // where the stars start and end
  std::vector<engine::Link<LevelStar>> LevelStars;
  engine::Link<game::StarChestDisplay> StarChestDisplay;
  engine::Link<game::TavoChestDisplay> TavoChestDisplay;
  engine::Link<game::DailyBonusDisplay> DailyBonusDisplay;
  const engine::Template* MapTutorialReference = nullptr;

 private:
  void BeginFlow();
  engine::Routine RunDueStepsLater();
  void RunDueSteps(bool isFocusedIn);
  // Returns the steps that may have something to show, in the order in which they run. `isFocusedIn`: false
  // when the map opens, true when it is already open.
  Animations GetMapAnimations(bool isFocusedIn);
  void Process(int index, bool status);
  void Complete();

  engine::Hold _clickBlocker, _swipeBlocker;  // disable taps and swipes while a chain runs
  Animations _currentAnimations;
  int _lastWillProcessIndex = 0;
  int _step = 0;                 // increases with every step of every chain
  bool _hasPendingNews = false;  // more news arrived during this chain
};

}  // namespace game
