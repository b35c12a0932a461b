// Another name for the player, which he can choose once: typed twice, then confirmed.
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

  // The name is typed: the first time, the second time.
  void PostNick();
  // The player is sure.
  void ChangeNickName();

  engine::Link<NameInput> NickInputField;
  engine::Link<engine::Label> DescriptionText, NewNickNameText;
  engine::Link<engine::Node> ChangeNameTitle, AreYouSureTitle;
  engine::Link<engine::Node> EnterNameContainer, AreYouSureContainer, ContinueButtonContainer,
      YesButtonContainer;
  engine::Link<engine::Node> EnabledYesButton, DisabledYesButton, LoadingIndicator;
  // Take its place in the end.
  engine::Link<ResultDialog> SuccesDialog, FailedDialog;
  engine::Link<engine::Label> FailedMessage;

 private:
  void Ask(const char* term);
  void Confirm();
  void PlayResultDialog(int error);

  std::string _newNickName;  // as it was typed first
  bool _isChanged = false;
};

}  // namespace game
