// The door to the league.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "ui/fullscreen_dialog.h"

namespace game {

class NameInput;

// Who has no name yet is asked for one. When the server refuses or can't be reached, the player may try again
// or go.
class CLEnterenceDialog : public FullscreenDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override { AppearAtOnce(); }
  void OnDialogClosed() override;

  // The action runs when it has closed.
  void PrepareDialog(std::function<void()> onComplete) { _onComplete = std::move(onComplete); }
  // Whether one is open or waits.
  static bool IsOpen();

  void OnEnterClicked() { Join({}); }
  void OnNicknameButtonClick();

  engine::Link<engine::Node> BlackBackground, LoadingIcon, CloseButton;
  engine::Link<engine::Node> CreateNicknameDialog;
  engine::Link<NameInput> NickInputField;

 private:
  void Join(const std::string& nickname);
  void Wait(bool wait);
  void AskForNickname();
  void Refuse();

  std::function<void()> _onComplete;
};

}  // namespace game
