// The win dialog of a level that pays money.
#pragma once

#include "dialogs/win_dialog.h"

namespace engine {
class Template;
}

namespace game {

// Shows the money that the player has earned in a level. If the server allows it, watching a video doubles
// the reward. The reward is claimed exactly once, whatever the player does. The first time, a tutorial points
// at the wallet.
class WinForCashDialog : public WinDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayedIn() override;

  engine::Link<engine::Label> rewardCashCountText, hadCashCountText;
  engine::Link<engine::Node> continueButton, viewVideoButton, Wallet;
  const engine::Template* tutorialPrefab = nullptr;

 protected:
  void ShowResult(const LevelOutcome& outcome) override;
  void OnRewardClaimed() override;

 private:
  void ShowMoney(int reward, int balance);
  void OnButtonClick();
  void OnWalletClick();
  void ShowWalletTutorial();

  int _reward = 0, _balance = 0;  // amounts on display
  engine::Ref<engine::Node> _tutorial;
  bool _isOnTutorial = false;
};

}  // namespace game
