// Dialog for changing the nickname. Each player can do this only once. The player types the new name twice,
// then confirms it.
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

  // Called each time the player has entered the name. They have to enter it twice.
  void PostNick();
  // Called when the player has confirmed the name.
  void ChangeNickName();

  engine::Link<NameInput> NickInputField;
  engine::Link<engine::Label> DescriptionText, NewNickNameText;
  engine::Link<engine::Node> ChangeNameTitle, AreYouSureTitle;
  engine::Link<engine::Node> EnterNameContainer, AreYouSureContainer, ContinueButtonContainer,
      YesButtonContainer;
  engine::Link<engine::Node> EnabledYesButton, DisabledYesButton, LoadingIndicator;
  // Dialogs with the result of the request. One of them replaces this dialog.
  engine::Link<ResultDialog> SuccesDialog, FailedDialog;
  engine::Link<engine::Label> FailedMessage;

 private:
  void ShowPrompt(const char* term);
  void ShowConfirmation();
  static void OnResponse(engine::Ref<SocialChangeNameUserDialog> dialog, const std::string& name, int error);
  void PlayResultDialog(int error);

  std::string _newNickName;  // as typed the first time
  bool _isChanged = false;
};

}  // namespace game
