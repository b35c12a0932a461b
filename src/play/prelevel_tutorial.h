// Explains the special items of the dialog before a level, over that dialog.
#pragma once

#include "dialogs/prelevel_dialog.h"
#include "engine/component.h"

namespace game {

class PrelevelTutorial : public engine::Component {
 public:
  // Called right after it was made; gives the dialog its buttons back when it ends.
  void Init(PrelevelDialog& dialog) { dialog.EnableButtons(); }
};

}  // namespace game
