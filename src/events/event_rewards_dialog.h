// The end of an event: the player takes the prize, or goes on without one.
#pragma once

#include <functional>

#include "data/held_coins.h"
#include "data/reward.h"
#include "engine/node.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Only its button closes it. The prize belongs to the player as soon as the server agrees, whatever has
// become of the dialog meanwhile; its coins fly when it has closed.
class EventRewardsDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool CanBlockFocusAnimations() const override { return true; }

  // The action runs when it has closed and the coins have landed. Until then nothing can be tapped if the map
  // has more to show.
  void PrepareDialog(std::function<void()> onComplete, bool shouldWaitCoinAnimationToEnd);
  // Whether one is open or waits.
  static bool IsOpen();
  void OnClaimClick();

  engine::Link<engine::Node> Blocker, LoadingIndicator;
  engine::Link<engine::Label> ButtonText;

 protected:
  // The final list is there; before that the button only closes the dialog.
  bool _isDialogReady = false;
  // What could be taken now, and whether there is anything.
  virtual bool ShouldClaim() const = 0;
  virtual Rewards Prizes() const = 0;
  // Asks the server for the prize. The action is called once, also when the dialog is gone.
  virtual void AskForPrize(std::function<void(bool success)> onAnswer) = 0;
  // There is no prize: the event is over for the player.
  virtual void Continue() = 0;
  // The server has refused the prize, or can't be reached.
  virtual void Refused() { CloseWithError(); }
  // The answer is awaited: nothing else can be touched.
  virtual void Wait(bool wait);
  void CloseWithError();

 private:
  void Claim();
  void Claimed(bool success);

  std::function<void()> _onComplete;
  bool _shouldWaitCoinAnimationToEnd = false;
  bool _isSettled = false;  // the prize was paid, or there is none
  HeldCoins _coins;         // of the prize
};

}  // namespace game
