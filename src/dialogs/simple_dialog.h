// What nearly all dialogs do alike.
#pragma once

#include "dialogs/dialog.h"

namespace game {

// Stands in the middle, pops into sight and is gone at once when it closes. Its buttons work as soon as it
// stands still.
class SimpleDialog : public Dialog {
 public:
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void PlayDialogOutFast() override;
  // The TouchBounds on its panel; without any, every touch counts as outside.
  void SetDialogBounds() override;

  // It stands still.
  virtual void PlayedIn() {}

  // All that can be touched on it.
  void EnableColliders();
  void DisableColliders();

 protected:
  void PutMiddle();
  // How long the pop takes; the steps are parts of it.
  static constexpr float PopInTime = 1.5f;

 private:
  void SwitchColliders(bool on);
  engine::Tween _inAnimation;
};

}  // namespace game
