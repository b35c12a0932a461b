// The end of a won level that brings money.
#pragma once

#include "dialogs/win_dialog.h"

namespace engine {
class Template;
}

namespace game {

// Where the server allows it, a video doubles the reward. Whatever the player does, it is claimed once. The
// first time, the dialog shows where the money goes.
class WinForCashDialog : public WinDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayedIn() override;

  engine::Link<engine::Label> rewardCashCountText, hadCashCountText;
  engine::Link<engine::Node> continueButton, viewVideoButton, Wallet;
  const engine::Template* tutorialPrefab = nullptr;

 protected:
  void ShowResult(const LevelOutcome& outcome) override;
  void Paid() override;

 private:
  void ShowMoney(int reward, int balance);
  void OnButtonClick();
  void OnWalletClick();
  void ShowWalletTutorial();

  int _reward = 0, _balance = 0;  // as they are shown
  engine::Ref<engine::Node> _tutorial;
  bool _isOnTutorial = false;
};

}  // namespace game
