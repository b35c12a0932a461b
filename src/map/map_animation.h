// Base class of the steps in which the map shows what is new when it opens.
#pragma once

#include <functional>

#include "engine/one_shot.h"

namespace game {

class MapAnimation : public engine::Object {
 public:
  // Callback that ends the step. Its argument says whether the step has shown something.
  using Completion = engine::OneShot<bool>;

  // Shows the news of this step, if there is any. Calls `onComplete` when the next step can start. `status`:
  // whether the previous step has shown something. `shouldWaitForNextProcess`: whether a later step will show
  // something.
  virtual void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) = 0;
  // Whether the step is certain to show something. Most steps only find out when they run.
  virtual bool WillProcess() const { return false; }

 protected:
  // Enables taps until the end of the step, so that the player can tap what it shows.
  static void EnableTaps();
  // Enables taps until the end of the step. Returns a function that ends the step and reports that it has
  // shown something.
  static std::function<void()> EnableTaps(Completion onComplete);
  // Enables taps until the end of the step. Returns a function to call when the player has made the expected
  // tap. The step then ends as soon as all dialogs are closed.
  static std::function<void()> EnableTapsUntilDialogsClose(Completion onComplete);
  // Calls `action` after `seconds`, unless the player leaves the map first.
  static void RunLater(float seconds, std::function<void()> action);
};

}  // namespace game
