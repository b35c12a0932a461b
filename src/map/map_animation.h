// One step of what the map shows when it opens.
#pragma once

#include <functional>

#include "engine/one_shot.h"

namespace game {

class MapAnimation : public engine::Object {
 public:
  // Told whether the step has shown something.
  using Completion = engine::OneShot<bool>;

  // Shows what there is to show, if anything, and then calls `onComplete`: at once, or whenever it is over.
  // `status` is what the step before has told; `shouldWaitForNextProcess` says that a later one will show
  // something.
  virtual void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) = 0;
  // Whether it surely will show something. Most steps only find out when it is their turn.
  virtual bool WillProcess() const { return false; }

 protected:
  // What the step shows can be tapped from now on, until the step is over.
  static void LetTap();
  // The same; the result ends the step: it has shown something.
  static std::function<void()> LetTap(Completion onComplete);
  // The same; the result ends the step when all dialogs are closed that the tap has opened.
  static std::function<void()> LetOpen(Completion onComplete);
  // Runs the action in so many seconds, unless the map is left before.
  static void Later(float seconds, std::function<void()> action);
};

}  // namespace game
