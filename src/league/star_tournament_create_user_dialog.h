// Asks for the name that the list of the star tournament shows.
#pragma once

#include "ui/on_close_callback_dialog.h"

namespace game {

class NameInput;

// Comes after the list, which comes back when the name is taken. The opener of the first list waits for the
// end of all.
class StarTournamentCreateUserDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayedIn() override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  void PostNick();

  engine::Link<NameInput> NickInputField;

 private:
  void OnCommandResponse(int error);

  bool _shouldShowInfo = false;
};

}  // namespace game
