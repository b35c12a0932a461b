// Offers to retry a failed request to the reward server.
#pragma once

#include <memory>

#include "cash/cash_comfig_help.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace game {

// Dialog with a retry button. Opens again if a scene change or the celebration of a win removes it before the
// player has pressed the button.
class RetryNetDialog : public SimpleDialog {
 public:
  // Opens the dialog for this type of failed request, unless it is already open.
  static void Open(NetErrorType type);

  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

 private:
  static engine::Routine ShowUntilConfirmed(NetErrorType type);

  NetErrorType _errorType = NetErrorType::None;
  std::shared_ptr<bool> _isConfirmed;
};

}  // namespace game
