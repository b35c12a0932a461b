// Base class of dialogs that hide the whole scene, such as the daily bonus.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// Covers the whole screen, and can only be closed with its own buttons. The map delays its animations until
// the dialog has closed.
class FullscreenDialog : public SimpleDialog {
 public:
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool CanBlockFocusAnimations() const override { return true; }
};

}  // namespace game
