// A dialog that only tells something.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace game {

class DefaultDialog : public SimpleDialog {
 public:
  void OnDialogClosed() override;

  // Runs once it is closed.
  std::function<void()> OnDialogClosedAction;
};

}  // namespace game
