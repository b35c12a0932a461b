// What nearly all dialogs do alike.
#pragma once

#include <vector>

#include "engine/object.h"
#include "ui/dialog.h"

namespace engine {
class Box;
}

namespace game {

// Stands in the middle, pops into sight and is gone at once when it closes. Its buttons work as soon as it
// stands still.
class SimpleDialog : public Dialog {
 public:
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void PlayDialogOutFast() override;
  void EndDialogInAnimation() override { _inAnimation.Kill(true); }
  // The TouchBounds on its panel; without any, every touch counts as outside.
  void SetDialogBounds() override;

  // It stands still.
  virtual void PlayedIn() {}
  bool Answers() const override { return _answers; }

  // Switches off all that can be touched on it, and on again what was switched off that way.
  void DisableColliders();
  void EnableColliders();

 protected:
  // For what an answer ends: if another dialog is in front by then, this one goes as soon as it is back.
  void CloseForGood();
  void PutMiddle();
  // Stands there without popping, and its buttons work: for what takes the whole screen.
  void AppearAtOnce();
  // How long the pop takes; the steps are parts of it.
  static constexpr float PopInTime = 1.5f;

 private:
  engine::Tween _inAnimation;
  std::vector<engine::Link<engine::Box>> _disabledColliders;
  bool _answers = false, _isOver = false;
};

}  // namespace game
