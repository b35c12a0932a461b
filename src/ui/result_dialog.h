// A panel inside a dialog that shows the result of what the player did there.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

// A dialog inside another dialog. When it opens, it replaces the main panel of its parent dialog. The
// DialogManager only manages the parent.
class ResultDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayDialogInAnimation() override;

  engine::Link<engine::Node> MainDialog;
};

}  // namespace game
