// A dialog whose opener waits for its end.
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
  // For another dialog that takes this one's place: its opener waits for that one then.
  std::function<void()> TakeCallback() { return std::exchange(_onDialogClosed, {}); }

 private:
  std::function<void()> _onDialogClosed;
};

}  // namespace game
