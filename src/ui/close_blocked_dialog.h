// A message that only its own buttons can close.
#pragma once

#include "ui/default_dialog.h"

namespace game {

class CloseBlockedDialog : public DefaultDialog {
 public:
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
};

}  // namespace game
