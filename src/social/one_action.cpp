#include "social/one_action.h"

#include <utility>

#include "engine/guard.h"
#include "engine/loop.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "social/page/social_loading.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

// Time limit in seconds for each step: connecting, sending the nickname, and waiting for the response.
constexpr float StepTimeout = 20;
constexpr int MaxRetries = 3;

// Returns a condition that becomes true after `seconds`.
std::function<bool()> TimeoutAfter(float seconds) {
  return [until = engine::Loop::Instance()->Now() + seconds] {
    return engine::Loop::Instance()->Now() >= until;
  };
}

}  // namespace

OneAction::~OneAction() { _task.Stop(); }

void OneAction::BeginAction(std::function<void()> sendRequest) {
  if (_actionInProgress)
    return LogManager::Debug(LogTags::OneAction, "Already running, ignoring: {0}", _name);
  _sendRequest = std::move(sendRequest);
  _retryCount = 0;
  if (!_session.IsReady()) _session.RetryNow();
  Start();
}

void OneAction::Start() {
  _actionInProgress = true;
  _session.CurrentSocialHelper.LoadingIcon->Display(false);
  _task = StartTask(PerformLater(*this));
}

void OneAction::Finish() {
  if (!_actionInProgress) return;
  _actionInProgress = false;
  _task.Stop();
  _session.CurrentSocialHelper.LoadingIcon->Hide();
}

// Sends the request as soon as the player is logged in, and has a nickname if the request needs one.
// EndAction stops this routine when the response arrives. If that takes too long, the action fails. `action`
// is never null here and in RequestNickname, because the destructor of OneAction also stops the routine.
engine::Routine OneAction::PerformLater(engine::Ref<OneAction> action) {
  const SocialSession& session = action->_session;
  co_await engine::Until([&session, hasTimedOut = TimeoutAfter(StepTimeout)] {
    return session.IsReady() || session.CurrentSocialHelper.State() == SocialState::Maintenance ||
           hasTimedOut();
  });
  if (!session.IsReady()) co_return action->Fail();
  if (action->_needsNickname && !session.CurrentSocialUser) {
    co_await RequestNickname(action);
    const bool isResponseMissing = std::exchange(action->_session.UserModule.WaitingCreateUser, false);
    if (isResponseMissing) co_return action->FailAndReconnect();
    if (!session.CurrentSocialUser) co_return action->PerformCancel();  // no nickname, or it was rejected
  }
  if (!engine::RunGuarded(action->_name, action->_sendRequest)) co_return action->Fail();
  if (!action->_actionInProgress) co_return;  // the request was unnecessary, so nothing was sent
  co_await engine::Seconds(StepTimeout);
  if (action->ChangesTeam())
    action->FailAndReconnect();
  else
    action->Fail();
}

// Asks the player for a nickname in a dialog. Ends when the server has responded to the nickname, when the
// dialog was closed without one, or after a time limit.
engine::Routine OneAction::RequestNickname(engine::Ref<OneAction> action) {
  const engine::Ref<Dialog> dialog = DialogManager::Instance()->ShowDialog("SocialCreateUserDialog");
  action->_nicknameDialog = dialog;
  co_await engine::Until([dialog] { return !dialog; });
  const UserModule& users = action->_session.UserModule;
  co_await engine::Until([&users, hasTimedOut = TimeoutAfter(StepTimeout)] {
    return !users.WaitingCreateUser || hasTimedOut();
  });
}

void OneAction::EndAction(const std::function<void()>& performAfterAction) {
  if (!_actionInProgress) return;
  Finish();
  if (!engine::RunGuarded(_name, performAfterAction)) PerformCancel();
}

bool OneAction::CanRetry() const { return _sendRequest && _retryCount < MaxRetries; }

void OneAction::Retry() {
  ++_retryCount;
  Start();
}

// Ends the action. Then tells the player that it has failed, unless a listener has already started it again.
void OneAction::Fail() {
  PerformCancel();
  if (!_actionInProgress) ShowFailure("Error_TryAgain");
}

// Reconnects before reporting the failure. If a listener then starts the action again, the request waits for
// the new connection.
void OneAction::FailAndReconnect() {
  Finish();
  _session.Reconnect();
  Fail();
}

void OneAction::ShowFailure(std::string_view toast) const { ToastManager::ShowTerm(toast); }

void OneAction::CancelWithError() {
  if (_actionInProgress) PerformCancel();
}

void OneAction::PerformCancel() {
  LogManager::Debug(LogTags::OneAction, "Action cancelled.");
  Finish();
  _sendRequest = nullptr;
  if (_nicknameDialog) _nicknameDialog->Close();
}

}  // namespace game
