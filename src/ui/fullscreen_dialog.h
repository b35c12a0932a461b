// A dialog that covers the whole screen.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// Only the buttons on the dialog can close it. The map delays its animations until the dialog has closed.
class FullscreenDialog : public SimpleDialog {
 public:
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool CanBlockFocusAnimations() const override { return true; }
};

}  // namespace game
