// A dialog that only shows a message.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace game {

class DefaultDialog : public SimpleDialog {
 public:
  void OnDialogClosed() override;

  // Called when the dialog has closed.
  std::function<void()> OnDialogClosedAction;
};

}  // namespace game
