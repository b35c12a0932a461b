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

// All in seconds. Commands end within `patience`, including the wait for earlier requests, because the player
// may be looking at a loading screen.
constexpr double patience = 20;
constexpr double patienceInDoubt = 10;             // while the server denies the account
constexpr double shortestTimeout = 5;              // a request with less time left isn't sent
constexpr double longestRequest = 30;              // after this time, the next request no longer waits
constexpr int longTimeout = 12;                    // requests that may take this long use another address
constexpr size_t longestAnswer = 4 * 1024 * 1024;  // bytes
const std::vector<std::pair<std::string, std::string>> headers = {{"Accept", "application/x-protobuf"},
                                                                  {"Content-Type", "application/x-protobuf"}};

double Now() { return engine::Loop::Instance()->Now(); }

void FastFail(CommandList commands, ReplyReason reason) {
  BackendRequestHandler(std::move(commands)).FastFail(reason);
}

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

wire::Request RequestWith(const CommandList& commands) {
  wire::Request request;
  request.user = User();
  for (const auto& command : *commands)
    request.messages.push_back(command->CreateBackendGenericMessage(int32_t(request.messages.size())));
  request.syncId = FastPropertiesHelper::Instance()->SyncId();
  request.deviceId = UserIdHelper::Instance()->DeviceId;
  request.versionNo = engine::ToNumber<int>(Constants::ClientVersion).value_or(0);
  return request;
}

void DropUnneeded(CommandList& commands) {
  std::erase_if(*commands, [](const auto& command) { return !command->IsValid(); });
  if (commands.Empty()) LogManager::Debug(LogTags::BackendCaller, "Commands are not needed anymore.");
}

CommandList BehindLogin(CommandList commands) {
  CommandList login;
  login.Add<LoginCommand>(std::move(commands));
  return login;
}

}  // namespace

std::string BackendCaller::EndPoint(std::string_view name) { return Address("GameServer", name); }

void BackendCaller::Send(CommandList commands) { Send(std::move(commands), Turn()); }

void BackendCaller::Send(CommandList commands, Turn turn) {
  if (commands.Empty()) return LogManager::Debug(LogTags::BackendCaller, "Empty request prevented.");
  if (!engine::Loop::Instance()) return;  // the game has ended
  StartTask(WaitAndPerformSend(std::move(commands), turn), LifeTime::App);
}

void BackendCaller::SendNext(CommandList commands) {
  PerformSend(std::move(commands), ++*_counter, Turn(), Now() + patience);
}

engine::Routine BackendCaller::WaitAndPerformSend(CommandList commands, Turn turn) {
  const int64_t requestNo = ++*_counter, account = UserIdHelper::Instance()->UserId;
  co_await engine::NextFrame();
  const bool isLater = turn.Pause > 0;
  if (isLater) co_await engine::Seconds(std::exchange(turn.Pause, 0));
  if (!HasServer() || (isLater && UserIdHelper::Instance()->UserId != account)) {
    FastFail(std::move(commands), ReplyReason::FailedAndNoReply);
    co_return;
  }
  DropUnneeded(commands);
  if (commands.Empty()) co_return;
  const bool waitedForLogin = LoginCommand::InProgress() && !turn.IsWithinLogin;
  if (waitedForLogin) co_await engine::Until([] { return !LoginCommand::InProgress(); });
  if (UserIdHelper::Instance()->UserId <= 0 && !turn.IsWithinLogin) {
    if (waitedForLogin) {
      FastFail(std::move(commands), ReplyReason::InitFailed);
      co_return;
    }
    commands = BehindLogin(std::move(commands));
    turn.IsWithinLogin = true;
  }
  const double start = Now(), end = start + patience;
  const auto isNext = [&] { return IsFree() && (turn.Doubt || !IsInDoubt()); };
  co_await engine::Until(
      [&] { return isNext() || Now() > (IsInDoubt() ? start + patienceInDoubt : end - shortestTimeout); });
  if (!isNext())
    FastFail(std::move(commands), ReplyReason::FailedAndNoReply);
  else if (UserIdHelper::Instance()->UserId <= 0 && !turn.IsWithinLogin)
    Send(std::move(commands), turn);  // an earlier request has removed the account
  else
    PerformSend(std::move(commands), requestNo, turn, end);
}

bool BackendCaller::IsFree() { return _requestStarted < 0 || Now() - _requestStarted >= longestRequest; }

bool BackendCaller::IsInDoubt() {
  const auto doubt = _doubt->lock();
  return doubt && doubt->UserId == UserIdHelper::Instance()->UserId;
}

void BackendCaller::PerformSend(CommandList commands, int64_t requestNo, Turn turn, double end) {
  const auto handler = std::make_shared<BackendRequestHandler>(std::move(commands), requestNo, turn);
  CommandList& sent = handler->Commands;
  engine::HttpRequest request{
      .Method = engine::HttpRequest::Kind::Post, .Headers = headers, .Largest = longestAnswer};
  try {
    DropUnneeded(sent);
    if (sent.Empty()) return;
    Transaction notes(*DatabaseManager::Instance());
    const wire::Request written = RequestWith(sent);
    request.Body = wire::Write(written);
    handler->Begin(written);
    notes.Commit();
  } catch (const std::exception& error) {
    LogManager::Warning(LogTags::BackendCaller, "Cannot write request {0}: {1}", requestNo, error.what());
    return handler->FastFail(ReplyReason::FailedAndNoReply);
  }
  const int timeout = sent.GetTimeout();
  request.Url = EndPoint(timeout >= longTimeout ? "lcommand" : "command");
  request.Timeout = std::min(double(timeout), end - Now());
  request.OnDone = [handler, requestNo](const engine::HttpResponse& response) {
    if (_underWay == requestNo) _requestStarted = -1;
    handler->OnRequestFinished(response);
  };
  LogManager::Debug(LogTags::BackendCaller, "Calling backend with request Id:{0} ({1} SyncId:{2})", requestNo,
                    sent.Names(", "), FastPropertiesHelper::Instance()->SyncId());
  _underWay = requestNo;
  _requestStarted = Now();
  engine::Http::Current().Send(std::move(request));
}

}  // namespace game
