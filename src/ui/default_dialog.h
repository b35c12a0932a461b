// A dialog that only shows a message.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace game {

class DefaultDialog : public SimpleDialog {
 public:
  void OnDialogClosed() override;

  std::function<void()> OnDialogClosedAction;
};

}  // namespace game
