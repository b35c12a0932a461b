// Base class of the steps of the map's opening sequence, for example the stars that fly into the chest.
#pragma once

#include <functional>

#include "engine/one_shot.h"

namespace game {

class MapAnimation : public engine::Object {
 public:
  // Callback that ends a step of the opening sequence. Its argument says whether the step has shown something
  // important, such as a dialog. If a step destroys the callback without calling it, the next step starts,
  // too.
  using Completion = engine::OneShot<bool>;

  // Runs this step of the opening sequence. Calls `onComplete` when the next step can start, even if there is
  // nothing to show. That call may destroy this step. `wasSomethingShown`: whether the previous step has
  // shown something important; true for the first step. `willMoreBeShown`: whether a later step is expected
  // to show something.
  virtual void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) = 0;
  // Whether this step of the opening sequence is expected to show something. Most steps only find out when
  // they run.
  virtual bool WillProcess() const { return false; }

 protected:
  // Enables taps until the current step of the map's opening sequence ends.
  static void EnableTaps();
  // Enables taps until the current step of the map's opening sequence ends. Returns a function that ends the
  // step with `onComplete(true)`.
  [[nodiscard]] static std::function<void()> EnableTaps(Completion onComplete);
  // Enables taps until the current step of the map's opening sequence ends. Returns a function to call when
  // the player has made the expected tap. After that call, the step ends with `onComplete(true)` as soon as
  // all dialogs are closed.
  [[nodiscard]] static std::function<void()> EnableTapsUntilDialogsClose(Completion onComplete);
  // Calls `action` after `seconds`, unless the player leaves the map first.
  static void RunLater(float seconds, std::function<void()> action);
};

}  // namespace game
