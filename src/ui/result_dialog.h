// A panel inside a dialog that shows the result of what the player did there.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// Hides the main panel of the surrounding dialog and takes its place. The DialogManager only manages the
// surrounding dialog.
class ResultDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayDialogInAnimation() override;

  engine::Link<engine::Node> MainDialog;
};

}  // namespace game
