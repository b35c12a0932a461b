// The end of a won level.
#pragma once

#include "dialogs/simple_dialog.h"

namespace game {

class Level;

class WinDialog : public SimpleDialog {
 public:
  // Stores the result and shows it. Called by the opener right after the dialog is shown.
  void Win(Level& level);
};

}  // namespace game
