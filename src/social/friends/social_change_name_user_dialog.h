// Dialog for changing the nickname, which is possible once. The player types the new name twice, then
// confirms it.
#pragma once

#include <string>

#include "engine/object.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Node;
}  // namespace engine

namespace game {

class NameInput;
class ResultDialog;

class SocialChangeNameUserDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayedIn() override;
  void OnDialogClosed() override;

  // Called each time the player has typed the name. They have to type it twice.
  void PostNick();
  // Called when the player has confirmed the name.
  void ChangeNickName();

  engine::Link<NameInput> NickInputField;
  engine::Link<engine::Label> DescriptionText, NewNickNameText;
  engine::Link<engine::Node> ChangeNameTitle, AreYouSureTitle;
  engine::Link<engine::Node> EnterNameContainer, AreYouSureContainer, ContinueButtonContainer,
      YesButtonContainer;
  engine::Link<engine::Node> EnabledYesButton, DisabledYesButton, LoadingIndicator;
  // One of these dialogs replaces this one when the request has ended.
  engine::Link<ResultDialog> SuccesDialog, FailedDialog;
  engine::Link<engine::Label> FailedMessage;

 private:
  void ShowPrompt(const char* term);
  void ShowConfirmation();
  void PlayResultDialog(int error);

  std::string _newNickName;  // as typed the first time
  bool _isChanged = false;
};

}  // namespace game
