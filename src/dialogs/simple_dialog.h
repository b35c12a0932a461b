// What nearly all dialogs do alike.
#pragma once

#include <vector>

#include "dialogs/dialog.h"

namespace engine {
class Box;
}

namespace game {

// Stands in the middle, pops into sight and is gone at once when it closes. Its buttons work as soon as it
// stands still.
class SimpleDialog : public Dialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  engine::Tween PlayDialogOutAnimation() override;
  void PlayDialogOutFast() override;
  void SetDialogBounds() override;

  // It stands still.
  virtual void PlayedIn() {}

  void EnableColliders();
  void DisableColliders();
  std::vector<engine::Link<engine::Box>> Colliders;

 protected:
  void PutMiddle();
  // How long the pop takes; the steps are parts of it.
  static constexpr float PopInTime = 1.5f;

 private:
  engine::Tween _inAnimation;
};

}  // namespace game
