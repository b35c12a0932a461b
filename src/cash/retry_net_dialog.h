// The reward server doesn't answer.
#pragma once

#include <memory>

#include "cash/cash_comfig_help.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace game {

// Only the button that tries again closes it. It comes back when something else takes it away.
class RetryNetDialog : public SimpleDialog {
 public:
  // Shows the one for that request, unless it is open.
  static void Open(NetErrorType type);

  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

 private:
  static engine::Routine AskUntilAnswered(NetErrorType type);

  NetErrorType _errorType = NetErrorType::None;
  std::shared_ptr<bool> _isAnswered;
};

}  // namespace game
