// Hint that no video is available. Closes by itself.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

class HintDialog : public SimpleDialog {
 public:
  void PlayedIn() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool ShouldBeClosedOnSceneChange() const override { return false; }
};

}  // namespace game
