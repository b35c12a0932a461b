// Dialog for entering the champions league.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "ui/fullscreen_dialog.h"

namespace game {

class NameInput;

// Lets the player enter the league, and asks for a nickname if they have none. If the request fails, the
// player can try again or close the dialog.
class CLEnterenceDialog : public FullscreenDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override { ShowImmediately(); }
  void OnDialogClosed() override;

  // `onComplete` is called when the dialog has closed.
  void PrepareDialog(std::function<void()> onComplete) { _onComplete = std::move(onComplete); }
  // Whether this dialog is open or waiting to open.
  static bool IsOpen();

  void OnEnterClicked() { Join({}); }
  void OnNicknameButtonClick();

  engine::Link<engine::Node> BlackBackground, LoadingIcon, CloseButton;
  engine::Link<engine::Node> CreateNicknameDialog;
  engine::Link<NameInput> NickInputField;

 private:
  void Join(const std::string& nickname);
  void SetWaiting(bool wait);
  void ShowNicknamePanel();
  void ShowFailure();

  std::function<void()> _onComplete;
};

}  // namespace game
