// The map's opening sequence: shows new stars, the next level, events and so on, before the player can
// continue.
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

// Runs the steps of the map's opening sequence one after the other. The player can only tap what the current
// step shows. A step that fails is skipped. At the end of the sequence, everything can be tapped again.
class NewMapAnimationController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Starts the opening sequence. Called when the map has opened. Does nothing if a sequence is already
  // running.
  void StartAnimationFlow();
  // Starts a shorter sequence on a map that is already open. Called when the server has sent updates on
  // events, or when a dialog that delayed the sequence has closed. If another sequence is running, the
  // new one starts after it.
  void StartAnimationFlowOnFocusIn();
  // Steps of a sequence, in the order in which they run. Run starts a sequence with the given steps.
  using Animations = std::vector<std::unique_ptr<MapAnimation>>;
  void Run(Animations animations);
  // Called by a step of the sequence when it shows something that can be tapped.
  void EnableTaps() { _clickBlocker.Release(); }

  bool AnimationFlowInProgress = false;
  bool ShouldWaitForMapManager = false;  // true until the map is ready
  // Called at the end of every sequence.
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
  void RunDueSteps(bool isMapOpen);
  // Returns the steps that may have something to show, in the order in which they run. `isMapOpen`: false if
  // the map has only just opened.
  Animations GetMapAnimations(bool isMapOpen);
  void Process(int index, bool wasSomethingShown);
  void SkipAbandonedStep(engine::Ref<MapAnimation> step, int stepNumber, std::function<void()> continueFlow);
  void Complete();

  engine::Hold _clickBlocker, _swipeBlocker;  // disable taps and swipes during a sequence
  Animations _currentAnimations;
  int _lastShowingIndex = 0;     // index of the last step that is expected to show something
  int _stepCount = 0;            // steps of all sequences so far; the callbacks of earlier steps do nothing
  bool _shouldRunAgain = false;  // another sequence has to follow this one
};

}  // namespace game
