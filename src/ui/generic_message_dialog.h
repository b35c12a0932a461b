// A dialog with a title, a message and a button.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Shows a title, a message and a button. After this dialog, the map doesn't show pending news by itself, so
// ActionToPerformOnClose has to start that.
class GenericMessageDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

  engine::Link<engine::Label> Title, Message;
  std::function<void()> ActionToPerformOnClose;
};

}  // namespace game
