// Base class of dialogs that notify their caller when they have closed.
#pragma once

#include <functional>
#include <utility>

#include "ui/simple_dialog.h"

namespace game {

class OnCloseCallbackDialog : public SimpleDialog {
 public:
  void SetOnDialogClosedCallback(std::function<void()> action) { _onDialogClosed = std::move(action); }
  void OnDialogClosed() override {
    if (const auto action = TakeCallback()) action();
    SimpleDialog::OnDialogClosed();
  }

 protected:
  // Removes the callback and returns it, so that it can be passed on to a dialog that replaces this one.
  std::function<void()> TakeCallback() { return std::exchange(_onDialogClosed, {}); }

 private:
  std::function<void()> _onDialogClosed;
};

}  // namespace game
