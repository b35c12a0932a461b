// A message with a title and a button. The caller can set an action that runs when the dialog closes.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class GenericMessageDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

  engine::Link<engine::Label> Title, Message;
  std::function<void()> ActionToPerformOnClose;
};

}  // namespace game
