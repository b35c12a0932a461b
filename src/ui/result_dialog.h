// A panel inside a dialog that tells how it ended.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// Takes the place of the main panel when it is played in. The DialogManager doesn't know of it.
class ResultDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayDialogInAnimation() override;

  engine::Link<engine::Node> MainDialog;
};

}  // namespace game
