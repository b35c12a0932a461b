// Asks for the nickname to show in the star tournament.
#pragma once

#include "ui/on_close_callback_dialog.h"

namespace game {

class NameInput;

// Asks a player who has closed the ranking for a nickname. Once the server has accepted the nickname, the
// ranking opens again. The callback of the first ranking runs when the last of these dialogs has closed.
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
