// A dialog whose opener waits for its end.
#pragma once

#include <functional>
#include <utility>

#include "dialogs/simple_dialog.h"

namespace game {

class OnCloseCallbackDialog : public SimpleDialog {
 public:
  void SetOnDialogClosedCallback(std::function<void()> action) { _onDialogClosed = std::move(action); }
  void OnDialogClosed() override {
    if (_onDialogClosed) _onDialogClosed();
    SimpleDialog::OnDialogClosed();
  }

 private:
  std::function<void()> _onDialogClosed;
};

}  // namespace game
