#include "backend/backend_caller.h"

#include <algorithm>
#include <memory>

#include "backend/backend_request_handler.h"
#include "backend/login_command.h"
#include "data/database_manager.h"
#include "data/fast_properties_helper.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/format.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"

namespace game {
namespace {

// Time limits in seconds. Each request ends within `CommandTimeout`, because the player may be looking at a
// loading screen. That limit includes the wait for earlier requests, but not the wait for a login.
constexpr double CommandTimeout = 20;
constexpr double MaxWaitForAuthRetry = 10;  // while the server rejects the account
constexpr double MinTimeout = 5;            // a request with less time left isn't sent
constexpr double MaxPendingSeconds = 30;    // after this time, the next request no longer waits
constexpr int SlowRequestThreshold = 12;    // requests with at least this timeout use another address
constexpr size_t MaxResponseBytes = 4 * 1024 * 1024;
const std::vector<std::pair<std::string, std::string>> headers = {{"Accept", "application/x-protobuf"},
                                                                  {"Content-Type", "application/x-protobuf"}};

double Now() { return engine::Loop::Instance()->Now(); }

std::optional<wire::UserMetaData> User() {
  const UserIdHelper& player = *UserIdHelper::Instance();
  if (player.UserId <= 0) return {};
  wire::UserMetaData user;
  user.userId = player.UserId;
  user.token = player.Token;
  if (!player.IsConnectedToFb()) return user;
  user.fbId = player.FacebookId;
  user.fbToken = player.FacebookToken;
  return user;
}

wire::Request BuildRequest(const CommandList& commands) {
  wire::Request request;
  request.user = User();
  for (const auto& command : *commands)
    request.messages.push_back(command->CreateBackendGenericMessage(int32_t(request.messages.size())));
  request.syncId = FastPropertiesHelper::Instance()->SyncId();
  request.deviceId = UserIdHelper::Instance()->DeviceId;
  request.versionNo = engine::ToNumber<int>(Constants::ClientVersion).value_or(0);
  return request;
}

void RemoveInvalidCommands(CommandList& commands) {
  std::erase_if(*commands, [](const auto& command) { return !command->IsValid(); });
  if (commands.Empty()) LogManager::Debug(LogTags::BackendCaller, "Commands are not needed anymore.");
}

// Returns the body of the request, and records that it is about to be sent.
std::string WriteBody(BackendRequestHandler& handler) {
  Transaction changes(*DatabaseManager::Instance());
  const wire::Request request = BuildRequest(handler.Commands);
  std::string body = wire::Write(request);
  handler.MarkPending(request);
  changes.Commit();
  return body;
}

CommandList WrapInLogin(CommandList commands) {
  CommandList login;
  login.Add<LoginCommand>(std::move(commands));
  return login;
}

}  // namespace

std::string BackendCaller::EndPoint(std::string_view name) { return Address("GameServer", name); }

void BackendCaller::Send(CommandList commands) { Send(std::move(commands), SendOptions()); }

void BackendCaller::Send(CommandList commands, SendOptions options) {
  if (commands.Empty()) return LogManager::Debug(LogTags::BackendCaller, "Empty request prevented.");
  if (!engine::Loop::Instance()) return;  // the game has ended
  StartTask(WaitAndPerformSend(std::move(commands), options), LifeTime::App);
}

void BackendCaller::SendImmediately(CommandList commands) {
  PerformSend(std::move(commands), ++*_counter, SendOptions(), Now() + CommandTimeout);
}

engine::Routine BackendCaller::WaitAndPerformSend(CommandList commands, SendOptions options) {
  const int64_t requestNo = ++*_counter, account = UserIdHelper::Instance()->UserId;
  co_await engine::NextFrame();
  const bool isDelayed = options.Delay > 0;
  if (isDelayed) co_await engine::Seconds(options.Delay);
  options.Delay = 0;  // don't wait again if the commands have to be sent again
  const bool hasAccountChanged = isDelayed && UserIdHelper::Instance()->UserId != account;
  if (!HasServer() || hasAccountChanged) {
    commands.FastFail(ReplyReason::FailedAndNoReply);
    co_return;
  }
  RemoveInvalidCommands(commands);
  if (!commands.Empty()) co_await SendAfterLogin(std::move(commands), requestNo, options);
}

// If the player has no account, sends a login, which sends the commands when it has succeeded. If another
// login is already in progress, waits for that one instead.
engine::Routine BackendCaller::SendAfterLogin(CommandList commands, int64_t requestNo, SendOptions options) {
  const bool waitsForLogin = LoginCommand::IsInProgress() && !options.IsWithinLogin;
  if (waitsForLogin) co_await engine::Until([] { return !LoginCommand::IsInProgress(); });
  const bool needsLogin = UserIdHelper::Instance()->UserId <= 0 && !options.IsWithinLogin;
  if (needsLogin && waitsForLogin) {
    commands.FastFail(ReplyReason::InitFailed);
    co_return;
  }
  if (needsLogin) {
    commands = WrapInLogin(std::move(commands));
    options.IsWithinLogin = true;
  }
  co_await SendWhenFree(std::move(commands), requestNo, options);
}

// Sends the commands when no other request is pending. Fails them if that takes too long. While the server
// rejects the account, only retries of the rejected request are sent. All other requests wait, but not as
// long as for a pending request.
engine::Routine BackendCaller::SendWhenFree(CommandList commands, int64_t requestNo, SendOptions options) {
  const double start = Now(), deadline = start + CommandTimeout;
  const auto canSend = [&] { return CanSendNow() && (options.AuthRetry || !IsRetryingAuth()); };
  co_await engine::Until([&] {
    const double giveUpAt = IsRetryingAuth() ? start + MaxWaitForAuthRetry : deadline - MinTimeout;
    return canSend() || Now() > giveUpAt;
  });
  if (!canSend()) {
    commands.FastFail(ReplyReason::FailedAndNoReply);
    co_return;
  }
  const bool wasAccountRemoved = UserIdHelper::Instance()->UserId <= 0 && !options.IsWithinLogin;
  if (wasAccountRemoved)
    Send(std::move(commands), options);  // starts again, now with a login
  else
    PerformSend(std::move(commands), requestNo, options, deadline);
}

bool BackendCaller::CanSendNow() {
  return _requestStarted < 0 || Now() - _requestStarted >= MaxPendingSeconds;
}

bool BackendCaller::IsRetryingAuth() {
  const auto authRetry = _authRetry->lock();
  return authRetry && authRetry->UserId == UserIdHelper::Instance()->UserId;
}

void BackendCaller::PerformSend(CommandList commands, int64_t requestNo, SendOptions options,
                                double deadline) {
  const auto handler = std::make_shared<BackendRequestHandler>(std::move(commands), requestNo, options);
  CommandList& sent = handler->Commands;
  engine::HttpRequest request{
      .Method = engine::HttpRequest::Kind::Post, .Headers = headers, .MaxBodySize = MaxResponseBytes};
  try {
    RemoveInvalidCommands(sent);
    if (sent.Empty()) return;
    request.Body = WriteBody(*handler);
  } catch (const std::exception& error) {
    LogManager::Warning(LogTags::BackendCaller, "Cannot write request {0}: {1}", requestNo, error.what());
    return sent.FastFail(ReplyReason::FailedAndNoReply);
  }
  const int timeout = sent.GetTimeout();
  request.Url = EndPoint(timeout >= SlowRequestThreshold ? "lcommand" : "command");
  request.Timeout = std::min(double(timeout), deadline - Now());  // callers leave enough time
  request.OnDone = [handler, requestNo](const engine::HttpResponse& response) {
    if (_pendingRequestNo == requestNo) _requestStarted = -1;
    handler->OnRequestFinished(response);
  };
  LogManager::Debug(LogTags::BackendCaller, "Calling backend with request Id:{0} ({1} SyncId:{2})", requestNo,
                    sent.Names(", "), FastPropertiesHelper::Instance()->SyncId());
  _pendingRequestNo = requestNo;
  _requestStarted = Now();
  engine::Http::Current().Send(std::move(request));
}

}  // namespace game
