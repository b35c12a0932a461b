// Base class of nearly all dialogs.
#pragma once

#include <vector>

#include "engine/object.h"
#include "ui/dialog.h"

namespace engine {
class BoxCollider;
}

namespace game {

// Pops up in the middle of the screen, and disappears immediately when it closes. Its buttons work as soon as
// the opening animation has ended.
class SimpleDialog : public Dialog {
 public:
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void PlayDialogOutFast() override;
  void SkipDialogInAnimation() override { _inAnimation.Kill(true); }
  // Sets DialogBounds to the area of the TouchBounds component on the dialog's panel. Without this component,
  // every touch counts as outside the dialog.
  void SetDialogBounds() override;

  // Called when the opening animation has ended.
  virtual void PlayedIn() {}
  bool IsInteractive() const override { return _isInteractive; }

  // DisableColliders disables everything on the dialog that can be touched. EnableColliders undoes this.
  void DisableColliders();
  void EnableColliders();

 protected:
  // Closes the dialog as soon as no other dialog covers it.
  void CloseWhenInFront();
  void PutMiddle();
  // Shows the dialog without an animation and enables its buttons. For dialogs that cover the whole screen.
  void ShowImmediately();
  // Factor for the duration of the opening animation.
  static constexpr float PopInTimeScale = 1.5f;

 private:
  engine::Tween _inAnimation;
  std::vector<engine::Link<engine::BoxCollider>> _disabledColliders;
  bool _isInteractive = false, _shouldCloseWhenInFront = false;
};

}  // namespace game
