#include "events/event_rewards_dialog.h"

#include <memory>
#include <utility>

#include "backend/command_manager.h"
#include "data/database_manager.h"
#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/one_shot.h"
#include "map/map_ui_animation_controller.h"
#include "map/new_map_page.h"
#include "shell/log_manager.h"
#include "ui/sprite_button_listener.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
constexpr int FlyingCoinCount = 20;
engine::PerRun<engine::Ref<EventRewardsDialog>> openDialog;
}  // namespace

bool EventRewardsDialog::IsOpen() { return bool(*openDialog); }

void EventRewardsDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Blocker", Blocker);
  fields("LoadingIndicator", LoadingIndicator);
  fields("ButtonText", ButtonText);
  fields.Action("OnClaimClick", [this] { OnClaimClick(); });
}

void EventRewardsDialog::DialogCreated() {
  OnCloseCallbackDialog::DialogCreated();
  openDialog = this;
}

void EventRewardsDialog::PrepareDialog(std::function<void()> onComplete, bool shouldBlockTaps) {
  _onComplete = std::move(onComplete);
  _shouldBlockTaps = shouldBlockTaps;
}

// --- Claiming the prize ---

void EventRewardsDialog::OnClaimClick() {
  if (_isSettled) return Close();  // paid while another dialog was in front
  if (!_isDialogReady) {
    LogManager::Debug(LogTags::Events,
                      "{0} closed wtihout any action because leaderboard data is not up to date.",
                      Host().Name);
    return CloseWithError();
  }
  const bool shouldClaim = ShouldClaim();
  LogManager::Debug(LogTags::Events, "{0} {1} clicked.", Host().Name, shouldClaim ? "Claim" : "Continue");
  if (shouldClaim)
    Claim();
  else
    Continue();
}

// Closes the dialog without a prize. If ContinueWithoutPrize fails, for example because the disk is full, the
// map opens this dialog again later.
void EventRewardsDialog::Continue() {
  _isSettled = engine::RunGuarded("EventRewardsDialog", [this] { ContinueWithoutPrize(); });
  Close();
}

// Claims the prize from the server. `payPrizes` runs in a transaction that also records the prize as paid
// (PrizeClaim). The dialog is only notified once that transaction is committed. If the claim or the response
// can't be stored, `respondOnce` is destroyed without a call, and the dialog behaves as if the server had
// rejected the claim.
void EventRewardsDialog::Claim() {
  SetWaiting(true);
  const engine::Ref<EventRewardsDialog> dialog(this);
  const auto onResponse = [dialog](bool success) {
    if (dialog) dialog->OnClaimResponse(success);
  };
  // Destroying `respondOnce` without having called it reports a failure.
  const engine::OneShot<bool> respondOnce(onResponse, [onResponse] { onResponse(false); });
  auto payPrizes = [dialog, respondOnce, prizes = Prizes()](bool success) {
    const auto coins = std::make_shared<HeldCoins>(success ? Gifts::Claim(prizes) : HeldCoins());
    DatabaseManager::Instance()->AfterCommit([dialog, respondOnce, coins, success] {
      if (dialog) dialog->_coins.Join(std::move(*coins));
      respondOnce(success);
    });
  };
  RequestPrize(std::move(payPrizes));
}

void EventRewardsDialog::OnClaimResponse(bool success) {
  _isSettled |= success;
  SetWaiting(false);
  if (success)
    Close();
  else
    OnClaimFailed();
}

void EventRewardsDialog::SetWaiting(bool wait) {
  Blocker->SetActive(wait);
  LoadingIndicator->SetActive(wait);
}

void EventRewardsDialog::CloseWithError() {
  ToastManager::ShowTerm("Error_Connection");
  Close();
}

// --- Closing the dialog ---

// Resets `openDialog` before calling `_onComplete`, so that IsOpen already returns false. Otherwise, the map
// wouldn't open the results of the next event.
void EventRewardsDialog::OnDialogClosed() {
  openDialog = nullptr;
  if (_isSettled) CommandManager::SendGameStartCommands();  // the next event can start now
  OnCloseCallbackDialog::OnDialogClosed();
  auto complete = std::exchange(_onComplete, {});
  if (_coins.Amount() > 0) {
    if (_shouldBlockTaps) complete = SpriteButtonListener::BlockClicksUntil(std::move(complete));
    MapUIAnimationController::StartCoinCollectAnimation(std::move(_coins), FlyingCoinCount,
                                                        NewMapPage::CoinAnimationStartPosition, complete);
  } else if (complete) {
    complete();
  }
}

}  // namespace game
