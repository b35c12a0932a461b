// One step of what the map shows when it opens.
#pragma once

#include <functional>

#include "engine/one_shot.h"
#include "engine/routine.h"

namespace game {

class MapAnimation {
 public:
  // Told whether the step has shown something.
  using Completion = engine::OneShot<bool>;

  virtual ~MapAnimation() = default;

  // Shows what there is to show, if anything, and then calls `onComplete`: at once, or whenever it is over.
  // `status` is what the step before has told; `shouldWaitForNextProcess` says that a later one will show
  // something.
  virtual void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) = 0;
  // Whether it surely will show something. Most steps only find out when it is their turn.
  virtual bool WillProcess() const { return false; }

 protected:
  // What the step shows now can be tapped. The result ends that, and the step: it has shown something.
  static std::function<void()> LetTap(Completion onComplete);
  // Ends the step when all dialogs are closed that a tap on the map has opened.
  static engine::Routine WaitForDialogs(Completion onComplete);
  // Runs the action in so many seconds, unless the map is left before.
  static void Later(float seconds, std::function<void()> action);
};

}  // namespace game
