// Before a stage of the league.
#pragma once

#include "dialogs/prelevel_dialog.h"

namespace game {

class CLPrelevelDialog : public PrelevelDialog {
 public:
  void SetContent(int levelNo, std::function<void()> onComplete = {}) override;
};

}  // namespace game
