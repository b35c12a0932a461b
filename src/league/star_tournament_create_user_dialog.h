// Asks for the nickname to show in the star tournament.
#pragma once

#include "ui/on_close_callback_dialog.h"

namespace game {

class NameInput;

// Asks players for a nickname when they have closed the ranking. Once the server has accepted the nickname,
// the ranking opens again. The ranking's callback is called when the last of these dialogs has closed.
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
