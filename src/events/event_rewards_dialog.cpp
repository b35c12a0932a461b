#include "events/event_rewards_dialog.h"

#include <utility>

#include "data/gifts.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "map/map_ui_animation_controller.h"
#include "map/new_map_page.h"
#include "shell/log_manager.h"
#include "ui/sprite_button_listener.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
constexpr int FlyingCoins = 20;
engine::PerRun<engine::Ref<EventRewardsDialog>> latest;
}  // namespace

bool EventRewardsDialog::IsOpen() { return bool(*latest); }

void EventRewardsDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("Blocker", Blocker);
  fields("LoadingIndicator", LoadingIndicator);
  fields("ButtonText", ButtonText);
  fields.Action("OnClaimClick", [this] { OnClaimClick(); });
}

void EventRewardsDialog::DialogCreated() {
  OnCloseCallbackDialog::DialogCreated();
  latest = this;
}

void EventRewardsDialog::PrepareDialog(std::function<void()> onComplete, bool shouldWaitCoinAnimationToEnd) {
  _onComplete = std::move(onComplete);
  _shouldWaitCoinAnimationToEnd = shouldWaitCoinAnimationToEnd;
}

// --- The button ---

void EventRewardsDialog::OnClaimClick() {
  if (_isPaid) return Close();  // another dialog was in front of it when the answer came
  if (!_isDialogReady) {
    LogManager::Debug(LogTags::Events,
                      "{0} closed wtihout any action because leaderboard data is not up to date.",
                      Host().Name);
    return CloseWithError();
  }
  const bool claims = ShouldClaim();
  LogManager::Debug(LogTags::Events, "{0} {1} clicked.", Host().Name, claims ? "Claim" : "Continue");
  if (claims) return Claim();
  Continue();
  Close();
}

void EventRewardsDialog::Claim() {
  Wait(true);
  AskForPrize([dialog = engine::Ref<EventRewardsDialog>(this), prizes = Prizes()](bool success) {
    HeldCoins coins = success ? Gifts::Claim(prizes) : HeldCoins();
    if (!dialog) return;
    dialog->_coins.Join(std::move(coins));
    dialog->_isPaid |= success;
    dialog->Wait(false);
    success ? dialog->Close() : dialog->Refused();
  });
}

void EventRewardsDialog::Wait(bool wait) {
  Blocker->SetActive(wait);
  LoadingIndicator->SetActive(wait);
}

void EventRewardsDialog::CloseWithError() {
  ToastManager::Say("Error_Connection");
  Close();
}

// --- The end ---

// The map may show the next result at once.
void EventRewardsDialog::OnDialogClosed() {
  latest = nullptr;
  OnCloseCallbackDialog::OnDialogClosed();
  const auto complete = std::exchange(_onComplete, {});
  if (_coins.Amount() > 0) {
    if (_shouldWaitCoinAnimationToEnd) SpriteButtonListener::Enable(false);
    MapUIAnimationController::StartCoinCollectAnimation(std::move(_coins), FlyingCoins,
                                                        NewMapPage::CoinAnimationStartPosition, complete);
  } else if (complete) {
    complete();
  }
}

}  // namespace game
