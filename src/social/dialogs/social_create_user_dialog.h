// Asks for the nickname that other players will see.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

class NameInput;

// Dialog that OneAction opens for requests that need a nickname. It closes only when the player has entered a
// nickname, or if the connection is lost.
class SocialCreateUserDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayedIn() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  void PostNick();

  engine::Link<NameInput> NickInputField;
};

}  // namespace game
