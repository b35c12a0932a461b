#include "backend/backend_request_handler.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/command_manager.h"
#include "backend/game_reloader.h"
#include "backend/server_counter.h"
#include "backend/session_commands.h"
#include "backend/sync_full_command.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"
#include "social/friends/login_utils.h"
#include "social/social_helper.h"

namespace game {
namespace {

using enum wire::ResultCodes;

constexpr double TracerouteInterval = 600;  // seconds
engine::PerRun<double> nextTracerouteAt{0};

std::optional<wire::Response> DeserializeResponse(const engine::HttpResponse& response, int64_t requestNo) {
  if (response.Status != 200 || response.Body.empty()) return {};
  try {
    return wire::Read<wire::Response>(response.Body);
  } catch (const wire::Error& error) {
    LogManager::Warning(LogTags::BackendRequestHandler, "Can not parse response: {0} for {1}", error.what(),
                        requestNo);
    return {};
  }
}

// Starts a traceroute to find out why the server can't be reached, at most once every ten minutes.
void StartTraceroute() {
  const double now = engine::Clock::Current().SecondsSinceStart();
  TessaryNativeTools* device = TessaryNativeTools::Instance();
  if (!device || now < nextTracerouteAt) return;
  nextTracerouteAt = now + TracerouteInterval;
  const std::string address = BackendCaller::EndPoint("");
  const size_t host = address.find("//") + 2;
  device->StartTraceroute(address.substr(host, address.find_first_of(":/", host) - host));
}

const wire::GenericMessage* FindReply(const wire::Response& response, int32_t commandId) {
  const auto reply = std::ranges::find(response.messages, commandId, &wire::GenericMessage::id);
  return reply == response.messages.end() ? nullptr : &*reply;
}

// Stores the server's new change counter if only this request has raised it. If another device has also
// raised it, keeps the old counter, so that the server requests a synchronisation. If the old counter is
// unknown (0), stores the new one after a successful synchronisation.
void StoreChangeCounter(int32_t newCounter, bool isSynchronised) {
  FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  const bool isNext = newCounter == int64_t{properties.SyncId()} + 1;
  const bool isFirst = isSynchronised && properties.SyncId() == 0;
  if (isNext || isFirst) properties.SetSyncId(std::max(newCounter, 0));
}

bool IsSyncFullCommand(const Command& command) { return dynamic_cast<const SyncFullCommand*>(&command); }

// Ping that finds out whether the server knows the account by now. Unlike other pings, it isn't retried if
// there is no response.
class AccountPing : public PingCommand {
  void FailedAndNoReply(bool) override {}
};

// Delay in seconds before each retry if the server doesn't know the account. One of the server's machines may
// have lost its data, or may not know a new account yet. The last retries follow each other quickly, so that
// they are likely to reach another machine.
constexpr float authRetryDelays[] = {5, 6, 7, 8, 9, 9, 9, 9, 9, 9, 1, 1, 1, 1, 1, 1};
// Number of retries with the commands of the request. All further retries are pings.
constexpr size_t MaxCommandRetries = 2;

// Signs the player out of a rejected account, and adds it to the guest accounts, unless it was connected to
// Facebook. If `canReturn` is set and there is another guest account (see UserIdHelper), the player returns
// to that one, and the function returns true.
bool SignOut(UserIdHelper& player, bool canReturn) {
  const bool isGuest = !player.IsConnectedToFb();
  const int64_t rejectedId = player.UserId;
  const std::string token = player.Token;
  player.UserId = 0;
  player.Token.clear();
  LoginUtils::SoftLogout();
  const bool returnsToOldUser = canReturn && player.HasOldUser();
  if (returnsToOldUser) {
    // Lives may have arrived since the switch.
    if (!InboxDAO::Instance()->SaveToFile(std::to_string(rejectedId)))
      throw std::runtime_error("The inbox can't be saved.");
    InboxDAO::Instance()->Reset();
    player.LoadOldUser();
  }
  if (isGuest && rejectedId > 0) player.AddOldUser(rejectedId, token, UserIdHelper::DeniedLevel);
  return returnsToOldUser;
}

void GrantInitialBalances() {
  InventoryHelper& inventory = *InventoryHelper::Instance();
  inventory.AddItemAmount(InventoryItemType::Coins, inventory.DefaultUserCoins, false);
  inventory.SetInitialValues();
}

// Called when the server has rejected the player's account. If they have only just switched to it, they
// return to a previous guest account, if there is one. In all other cases, they get a new account, and this
// device sends all its progress again.
void RemoveAccount() {
  UserIdHelper& player = *UserIdHelper::Instance();
  LogManager::Warning(LogTags::BackendRequestHandler,
                      "Backend rejects due to authentication failure. UserId:{0}", player.UserId);
  Transaction changes(*DatabaseManager::Instance());
  const bool hasJustSwitched = player.IsProgressMissing();  // the account's progress hasn't arrived yet
  const bool returnsToOldUser = SignOut(player, hasJustSwitched);
  FastPropertiesHelper::Instance()->SetSyncId(0);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyConfirmedBalances);
  if (!returnsToOldUser) {
    if (hasJustSwitched) GrantInitialBalances();  // the switch has deleted this device's balances
    SyncFullCommand::MarkAllUnsynced();
  }
  changes.Commit();
  UserIdChangeListener::UserIdChanged();
  if (returnsToOldUser) SocialHelper::RefreshUser();
}

}  // namespace

BackendRequestHandler::BackendRequestHandler(CommandList commands, int64_t requestNo, SendOptions options)
    : Commands(std::move(commands)),
      _requestNo(requestNo),
      _options(options),
      _userId(UserIdHelper::Instance()->UserId) {}

bool BackendRequestHandler::IsSameAccount() const { return UserIdHelper::Instance()->UserId == _userId; }

void BackendRequestHandler::MarkPending(const wire::Request& request) {
  FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  _changesProgress =
      std::ranges::any_of(request.messages, wire::ChangesProgress, &wire::GenericMessage::type);
  _hasMarkedPending = _changesProgress && !properties.IsResponsePending();
  if (_hasMarkedPending) properties.SetResponsePending(true);
}

void BackendRequestHandler::UnmarkPending() {
  if (_hasMarkedPending && IsSameAccount()) FastPropertiesHelper::Instance()->SetResponsePending(false);
}

// Handles the response. If that fails, for example because the disk is full, the remaining commands fail,
// too, so that their callers don't wait forever.
void BackendRequestHandler::OnRequestFinished(const engine::HttpResponse& response) {
  engine::RunGuarded("Answer of the game server", [&] { Handle(response); });
  Commands.Fail(true, ReplyReason::FailedAndNoReply);
}

void BackendRequestHandler::Handle(const engine::HttpResponse& response) {
  LogManager::Debug(LogTags::BackendRequestHandler, "Request {0} ended with status {1} {2}", _requestNo,
                    response.Status, response.Error);
  const bool isComplete = response.Result == engine::HttpResult::Finished;
  const auto serverResponse = isComplete ? DeserializeResponse(response, _requestNo) : std::nullopt;
  if (!serverResponse) return HandleMissingResponse(response);
  const bool isRejected = serverResponse->resultCode != RESULT_SUCCESS;
  if (isRejected) UnmarkPending();  // the server hasn't changed the account
  if (!IsSameAccount())
    Commands.Fail(true, ReplyReason::HttpAborted);
  else if (isRejected)
    HandleRejection(*serverResponse);
  else
    HandleSuccess(*serverResponse);
}

// Called when the response is incomplete or invalid. If it is incomplete, the server may still have processed
// the request.
void BackendRequestHandler::HandleMissingResponse(const engine::HttpResponse& response) {
  const bool isComplete = response.Result == engine::HttpResult::Finished;
  const bool mayHaveArrived = !isComplete && response.RequestSent;
  if (!isComplete) {
    if (!response.RequestSent) UnmarkPending();
    SendFailureEvent(response);
  }
  Commands.Fail(mayHaveArrived, AsReplyReason(response.Result));
  if (!mayHaveArrived) StartTraceroute();
}

void BackendRequestHandler::SendFailureEvent(const engine::HttpResponse& response) const {
  if (response.Result == engine::HttpResult::Aborted)
    EventSender::SendServerAbortEvent(Commands.Names());
  else if (response.Result == engine::HttpResult::Error)
    EventSender::SendServerErrorEvent(Commands.Names(), response.Error);
  else
    EventSender::SendServerTimeOutEvent(Commands.Names(" "), Commands.GetTimeout());
}

void BackendRequestHandler::HandleSuccess(const wire::Response& serverResponse) {
  const JointDiskWait wait(*DatabaseManager::Instance());
  const std::optional<bool> syncResult = PassReplies(serverResponse);
  const bool isSynchronised = syncResult.value_or(false);
  const bool isUpToDate = syncResult.value_or(_changesProgress);
  if (isUpToDate && IsSameAccount()) StoreChangeCounter(serverResponse.syncId, isSynchronised);
  if (isUpToDate && !isSynchronised) CommandManager::ResetSyncDelay();
}

// Passes the replies to their commands. If a command switches to another account, the remaining commands
// fail. Returns whether a full synchronisation has succeeded, or none if the request didn't contain one.
std::optional<bool> BackendRequestHandler::PassReplies(const wire::Response& serverResponse) {
  std::optional<bool> syncResult;
  int32_t id = 0;
  for (const auto& command : std::exchange(*Commands, {})) {
    const wire::GenericMessage* reply = FindReply(serverResponse, id);
    engine::RunGuarded("Reply to a command", [&] {
      if (!IsSameAccount()) return command->OnFailure(true, ReplyReason::HttpAborted);
      const bool succeeded = command->OnSuccess(reply);
      if (IsSyncFullCommand(*command)) syncResult = succeeded;
    });
    ++id;
  }
  return syncResult;
}

void BackendRequestHandler::HandleRejection(const wire::Response& serverResponse) {
  LogManager::Warning(LogTags::BackendRequestHandler, "Backend rejects request {0}: {1}", _requestNo,
                      AsReplyReason(serverResponse.resultCode));
  if (serverResponse.resultCode == RESULT_OUT_OF_SYNC) return HandleOutOfSync(serverResponse);
  if (serverResponse.resultCode == RESULT_NO_SUCH_USER || serverResponse.resultCode == RESULT_INVALID_TOKEN)
    return HandleAuthFailure(AsReplyReason(serverResponse.resultCode));
  // The game restarts in a later frame, so the commands still have to fail here.
  if (serverResponse.resultCode == RESULT_DELETED_USER) GameReloader::WipeAndRestart();
  Commands.Fail(false, AsReplyReason(serverResponse.resultCode));
}

// Called when the server has rejected the account. Retries the request twice. If both retries are rejected,
// reports failure to the commands, and continues with pings for more than a minute. If the pings are also
// rejected, removes the account. Exception: if the player can return to a guest account, removes the rejected
// account as soon as the first retry is rejected.
void BackendRequestHandler::HandleAuthFailure(ReplyReason reason) {
  if (_userId <= 0) return Commands.Fail(false, reason);
  if (!_options.AuthRetry)
    BackendCaller::_authRetry = _options.AuthRetry = std::make_shared<BackendCaller::AuthRetryState>(_userId);
  const size_t failures = ++_options.AuthRetry->Failures;
  const UserIdHelper& player = *UserIdHelper::Instance();
  const bool canReturnToOldUser = player.IsProgressMissing() && player.HasOldUser();
  const size_t maxRetries = canReturnToOldUser ? 1 : std::size(authRetryDelays);
  const bool hasRetriesLeft = failures <= maxRetries;
  if (!hasRetriesLeft) {
    RemoveAccount();
    Commands.Fail(false, reason);
    // The response to the ping makes the game fetch the progress of the guest account.
    if (player.UserId > 0) BackendCaller::Send<PingCommand>();
    return;
  }
  const bool continuesWithPings = failures > MaxCommandRetries;
  if (continuesWithPings) {
    Commands.Fail(false, reason);
    Commands.Add<AccountPing>();
  }
  Retry(authRetryDelays[failures - 1]);
}

// Called when the server has rejected the request because this device's change counter differs from the
// server's. If no other device has changed the account, retries the request once. If another device has, or
// if the retry is rejected, fails the commands and starts a full synchronisation. A rejected synchronisation
// or login doesn't start another one.
void BackendRequestHandler::HandleOutOfSync(const wire::Response& serverResponse) {
  _options.AuthRetry = nullptr;  // the server knows the account
  const SyncState syncState = ServerCounter::Compare(serverResponse.lastDeviceId, serverResponse.syncId);
  // If only this device has changed the account, it has missed the response to its last change.
  if (syncState == SyncState::UpToDate) ServerCounter::Adopt(serverResponse.syncId);
  if (syncState != SyncState::DeviceOutdated && !_options.IsRetry) {
    _options.IsRetry = true;
    return Retry(syncState == SyncState::ServerOutdated ? ServerCounter::RetryDelay : 0);
  }
  const bool wasSynchronising = std::ranges::any_of(
      *Commands, [](const auto& command) { return SyncFullCommand::IsSyncCommand(*command); });
  Commands.Fail(false, ReplyReason::ResultOutOfSync);
  if (!wasSynchronising && !_options.IsWithinLogin) CommandManager::StartFullSync();
}

void BackendRequestHandler::Retry(float delay) {
  _options.Delay = delay;
  BackendCaller::Send(std::move(Commands), _options);
}

}  // namespace game
