// Asks for the name that other players will see.
#pragma once

#include "ui/simple_dialog.h"

namespace game {

class NameInput;

// Opened by what needs a name at the teams server (OneAction), which waits for its end. Only a name closes
// it, or a lost connection.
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
