// The reward server doesn't answer.
#pragma once

#include "cash/cash_comfig_help.h"
#include "ui/simple_dialog.h"

namespace game {

// Only the button that tries again closes it. It comes back when the scene changes meanwhile.
class RetryNetDialog : public SimpleDialog {
 public:
  // Shows the one for that request, unless it is open.
  static void Open(NetErrorType type);

  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  void OnDestroyed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

 private:
  NetErrorType _errorType = NetErrorType::None;
  bool _answered = false;
};

}  // namespace game
