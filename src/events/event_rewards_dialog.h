// Base class of the dialogs at the end of an event, in which the player claims a prize or continues without
// one.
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

// Base class of dialogs in which the player claims a prize. The back key and touches outside don't close the
// dialog. The prize is paid as soon as the server has accepted the claim, or if it may have accepted it but
// the response was lost. By then, the dialog may be gone. The coins fly after the dialog has closed.
class EventRewardsDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool CanBlockFocusAnimations() const override { return true; }

  // `onComplete` is called when the dialog has closed and the coins have landed.
  // `shouldBlockTaps`: whether taps are blocked until the coins have landed.
  void PrepareDialog(std::function<void()> onComplete, bool shouldBlockTaps);
  // Whether any dialog of this type is open or waiting to open.
  static bool IsOpen();
  void OnClaimClick();

  engine::Link<engine::Node> Blocker, LoadingIndicator;
  engine::Link<engine::Label> ButtonText;

 protected:
  // Whether the final ranking has arrived. Until then, the button only closes the dialog.
  bool _isDialogReady = false;
  // Whether there is a prize to claim now, and what it is.
  virtual bool ShouldClaim() const = 0;
  virtual Rewards Prizes() const = 0;
  // Claims the prize from the server. Called only if ShouldClaim has just returned true. Calls `onResponse`
  // once, even if the dialog is gone by then.
  virtual void RequestPrize(std::function<void(bool success)> onResponse) = 0;
  // Called when there is no prize. Ends the event for the player.
  virtual void ContinueWithoutPrize() = 0;
  // Called when the server has rejected the claim or can't be reached.
  virtual void OnClaimFailed() { CloseWithError(); }
  // Shows or hides the loading wheel, and blocks all taps while it is visible.
  virtual void SetWaiting(bool wait);
  void CloseWithError();

 private:
  void Claim();
  void OnClaimResponse(bool success);
  void Continue();

  std::function<void()> _onComplete;
  bool _shouldBlockTaps = false;
  bool _isSettled = false;  // the prize was paid, or there is none
  HeldCoins _coins;         // the coins of the prize, until they fly to the counter
};

}  // namespace game
