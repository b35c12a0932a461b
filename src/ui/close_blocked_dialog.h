// A message that the player can't dismiss.
#pragma once

#include "ui/default_dialog.h"

namespace game {

// Only the dialog's own buttons close it.
class CloseBlockedDialog : public DefaultDialog {
 public:
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
};

}  // namespace game
