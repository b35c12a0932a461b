// A dialog with a title, a message and a button.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Shows a title, a message and a button. Closing it only runs ActionToPerformOnClose: the map doesn't check
// for pending news.
class GenericMessageDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

  engine::Link<engine::Label> Title, Message;
  std::function<void()> ActionToPerformOnClose;
};

}  // namespace game
