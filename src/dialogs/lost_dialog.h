// The end of a level that was not won.
#pragma once

#include "dialogs/simple_dialog.h"

namespace game {

class Level;

class LostDialog : public SimpleDialog {
 public:
  // Called by the opener right after the dialog is shown. `quit`: the player gave up.
  void SetContent(Level& level, bool quit, bool shouldPlayStringer);
};

}  // namespace game
