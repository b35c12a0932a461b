// A dialog that takes the whole screen.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// Only its own buttons close it, and the map waits with its animations until then.
class FullscreenDialog : public SimpleDialog {
 public:
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool CanBlockFocusAnimations() const override { return true; }
};

}  // namespace game
