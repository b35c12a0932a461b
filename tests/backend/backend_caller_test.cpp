// Requests to the game server and their responses.
#include "backend/backend_caller.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

#include "backend/backend_test.h"
#include "backend/progress_commands.h"
#include "backend/session_commands.h"
#include "data/inventory_item_type.h"
#include "support/expect_failures.h"
#include "support/full_disk.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "wire/session_messages.h"

namespace game {
namespace {

using CommandResults = std::vector<std::string>;

const std::string malformedBody = "\x08";  // the beginning of a number that doesn't follow
std::string BodyWithStatus(int32_t status) {
  return wire::Write(wire::AutoLoginIdResponseMessage{status, {}});
}

// Records the status in the server's reply. Without a valid reply, records "failed", or "unknown" if the
// server may have processed the command.
class RecordingCommand
    : public CommandOf<AUTO_LOGIN_ID_MSG, wire::AutoLoginIdMessage, wire::AutoLoginIdResponseMessage> {
 public:
  explicit RecordingCommand(CommandResults& results) : _results(results) {}
  bool Fails = false;

 private:
  void Fill(Message& message) override {
    if (Fails) throw std::runtime_error("can't be written");
    message.autoLoginId = "question";
  }
  void PerformSuccessOperation(Reply& reply) override { _results.push_back(std::to_string(reply.status)); }
  void FailedAndNoReply(bool mayHaveArrived) override {
    _results.push_back(mayHaveArrived ? "unknown" : "failed");
  }

  CommandResults& _results;
};

struct BackendCallerTest : BackendTest {
  CommandResults results;

  // Rejects the account for this many seconds. Returns the number of requests.
  int DenyAccount(double seconds, wire::ResultCodes code = RESULT_NO_SUCH_USER) {
    int requests = 0;
    for (const double end = loop.Now() + seconds; loop.Now() < end; loop.Step()) {
      if (server.Requests().empty() || !server.Next().user) continue;
      server.Respond({.resultCode = code});
      ++requests;
    }
    return requests;
  }
};

TEST_F(BackendCallerTest, FailsEveryCommandInTheNextFrameWithoutAServer) {
  SetAddress("GameServer", "");
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(results, CommandResults{});
  loop.Step();
  EXPECT_EQ(results, CommandResults{"failed"});
  EXPECT_TRUE(server.Requests().empty());
}

TEST_F(BackendCallerTest, SendsOnlyCommandsThatAreNeeded) {
  data.Levels.SaveOrUpdateLevel(3, 1000, 2);
  int ended = 0;
  CommandList commands;
  commands.Add<SyncLevelCommand>();
  commands.Add<SyncInventoryCommand>([&] { ++ended; });
  commands.Add<RecordingCommand>(results);
  BackendCaller::Send(std::move(commands));

  const wire::Request request = server.Next();
  ASSERT_EQ(request.messages.size(), 2u);
  EXPECT_EQ(request.messages[0].type, SYNC_LEVEL_MSG);
  EXPECT_EQ(request.messages[1].type, AUTO_LOGIN_ID_MSG);
  EXPECT_EQ(request.messages[1].id, 1);
  EXPECT_EQ(ended, 1) << "a command that isn't needed must end at once";
  server.Respond();
  EXPECT_FALSE(data.Levels.AreThereUnSyncedLevelsCount());
  EXPECT_EQ(ended, 1);
}

TEST_F(BackendCallerTest, SendsThePlayersTokenAndWaitsTenSeconds) {
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.Next().user.value().token, data.User.Token);
  const engine::HttpRequest& request = server.Requests().front().Request;
  EXPECT_EQ(request.Url, "https://game.example/command");
  EXPECT_EQ(request.Timeout, 10);
  EXPECT_GE(request.ConnectTimeout, 10) << "looking up a host name can take long";
}

TEST_F(BackendCallerTest, EndsEachCommandOnceHoweverTheRequestEnds) {
  using engine::HttpResult;
  const auto response = [](wire::GenericMessage reply) {
    return wire::Write(wire::Response{.messages = {reply}});
  };
  const std::string whole = response({.type = AUTO_LOGIN_ID_RESPONSE, .data = BodyWithStatus(5)});
  constexpr auto newerType = wire::MessageTypes(200);
  constexpr auto newerCode = wire::ResultCodes(77);
  const std::string newer = response({.type = newerType, .id = 1, .resultCode = newerCode});
  struct Case {
    const char* Name;
    engine::HttpResponse Response;
    const char* Result;
  } cases[] = {
      {"a valid reply", {.Status = 200, .Body = whole}, "5"},
      {"with a reply that only newer versions know", {.Status = 200, .Body = newer + whole}, "5"},
      {"a page from another server",
       {.Status = 200, .Body = "<html>Welcome to our airport</html>"},
       "failed"},
      {"truncated by one byte", {.Status = 200, .Body = whole.substr(0, whole.size() - 1)}, "failed"},
      {"empty", {.Status = 200}, "failed"},
      {"a gateway's error", {.Status = 502, .Body = whole}, "failed"},
      {"never connected", {.Result = HttpResult::ConnectionTimedOut}, "failed"},
      {"no network", NoNetwork, "failed"},
      {"no response", Timeout, "unknown"},
      {"truncated in the middle",
       {.Result = HttpResult::Error, .Status = 200, .RequestSent = true},
       "unknown"},
      {"no reply to the command",
       {.Status = 200, .Body = wire::Write(wire::Response{.syncId = 1})},
       "unknown"},
      {"a reply to another command",
       {.Status = 200, .Body = response({.type = PING_RESPONSE_MSG})},
       "unknown"},
      {"a malformed reply",
       {.Status = 200, .Body = response({.type = AUTO_LOGIN_ID_RESPONSE, .data = malformedBody})},
       "unknown"},
      {"refused",
       {.Status = 200, .Body = response({.type = AUTO_LOGIN_ID_RESPONSE, .resultCode = RESULT_THROTTLE})},
       "failed"},
      {"refused with an unknown code",
       {.Status = 200, .Body = response({.type = AUTO_LOGIN_ID_RESPONSE, .resultCode = newerCode})},
       "failed"},
      {"maintenance",
       {.Status = 200, .Body = wire::Write(wire::Response{.resultCode = RESULT_UNDER_MAINTENANCE})},
       "failed"}};
  for (const Case& test : cases) {
    results.clear();
    BackendCaller::Send<RecordingCommand>(results);
    ASSERT_EQ(server.NextCommands(), Types{AUTO_LOGIN_ID_MSG}) << test.Name;
    server.Respond(test.Response);
    Steps(3);
    EXPECT_EQ(results, CommandResults{test.Result}) << test.Name;
  }
}

TEST_F(BackendCallerTest, SendsOtherRequestsIfACommandCannotBeWritten) {
  CommandList broken;
  broken.Add<RecordingCommand>(results);
  broken.Add<RecordingCommand>(results).Fails = true;
  BackendCaller::Send(std::move(broken));
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.Next().messages.size(), 1u);
  EXPECT_EQ(results, (CommandResults{"failed", "failed"})) << "both commands of the request must fail";
}

TEST_F(BackendCallerTest, SendsOneRequestAfterAnother) {
  BackendCaller::Send<RecordingCommand>(results);
  server.Next();
  BackendCaller::Send<PingCommand>();
  Steps(3);
  ASSERT_EQ(server.Requests().size(), 1u) << "only one request may be pending";
  server.Respond();
  EXPECT_EQ(server.NextCommands(), Types{PING_MSG});
}

TEST_F(BackendCallerTest, UsesTheFirstReplyToEachCommand) {
  CommandList commands;
  for (int i = 0; i < 2; ++i) commands.Add<RecordingCommand>(results);
  BackendCaller::Send(std::move(commands));
  ASSERT_EQ(server.Next().messages.size(), 2u);
  const auto reply = [](int32_t command, const std::string& body) {
    return wire::GenericMessage{.type = AUTO_LOGIN_ID_RESPONSE, .data = body, .id = command};
  };
  const wire::Response response{
      .messages = {reply(0, malformedBody), reply(1, BodyWithStatus(6)), reply(1, BodyWithStatus(7))}};
  server.Respond(200, wire::Write(response));
  EXPECT_EQ(results, (CommandResults{"unknown", "6"}));
}

TEST_F(BackendCallerTest, FailsCommandsThatWaitTooLongForOthers) {
  BackendCaller::Send<RecordingCommand>(results);
  server.Next();
  BackendCaller::Send<RecordingCommand>(results);
  Steps(12 * 60);
  BackendCaller::Send<RecordingCommand>(results);
  Steps(4 * 60);
  EXPECT_EQ(results, CommandResults{"failed"}) << "the second command has waited for 16 seconds";
  server.Respond(Timeout);
  ASSERT_EQ(server.NextCommands(), Types{AUTO_LOGIN_ID_MSG}) << "the third command has waited for 4 seconds";
  EXPECT_EQ(server.Requests().front().Request.Timeout, 10);
}

TEST_F(BackendCallerTest, RetriesOnceAfterALostResponse) {
  data.FastProperties.SetSyncId(3);
  data.FastProperties.SetResponsePending(true);
  const std::string device = data.User.DeviceId;
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.Next().syncId, 3);
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 4, .lastDeviceId = device});
  EXPECT_EQ(server.Next().syncId, 4);
  EXPECT_EQ(results, CommandResults{});
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 4, .lastDeviceId = device});
  EXPECT_EQ(results, CommandResults{"failed"});
  EXPECT_EQ(server.NextCommands(), Types{PING_MSG}) << "a synchronisation must start";
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .lastDeviceId = "tablet"});
  Steps(5);
  EXPECT_TRUE(server.Requests().empty()) << "the game must give up";
}

// Another phone has been set up from this phone's backup, so it has the same device id. The game notices this
// because the server has counted a change that this phone didn't make.
TEST_F(BackendCallerTest, TreatsACopyOfThisPhoneAsAnotherDevice) {
  const std::string device = data.User.DeviceId;
  data.Levels.SaveOrUpdateLevel(3, 1000, 3);
  BackendCaller::Send<SyncLevelCommand>();
  ASSERT_EQ(server.NextCommands(), Types{SYNC_LEVEL_MSG});
  EXPECT_TRUE(data.FastProperties.IsResponsePending())
      << "the pending request must be stored before it is sent";
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 1, .lastDeviceId = device});
  EXPECT_NE(data.User.DeviceId, device);
  EXPECT_EQ(server.NextCommands(), Types{PING_MSG}) << "a synchronisation must start";
}

TEST_F(BackendCallerTest, AdoptsTheCounterOnlyForChangesByThisPhone) {
  BackendCaller::Send<RecordingCommand>(results);
  server.Next();
  server.Respond({.syncId = 1, .lastDeviceId = "tablet"});
  EXPECT_EQ(data.FastProperties.SyncId(), 0) << "the tablet's progress must not be overwritten";
  data.Levels.SaveOrUpdateLevel(3, 1000, 3);
  BackendCaller::Send<SyncLevelCommand>();
  server.Next();
  server.Respond({.syncId = 1});
  EXPECT_EQ(data.FastProperties.SyncId(), 1);
  data.Levels.SaveOrUpdateLevel(4, 1000, 3);
  BackendCaller::Send<SyncLevelCommand>();
  server.Next();
  server.Respond({.syncId = 3});
  EXPECT_EQ(data.FastProperties.SyncId(), 1) << "a tablet has changed the account, too";
}

// Stores the player's data on a disk that can be full. The other tests keep it in memory.
struct BackendCallerOnAFullDisk : testing::Test {
  support::FullDisk disk;
  const support::TemporaryFolder folder;
  const engine::DiskFiles files{folder.Path()};
  engine::Loop loop;
  GameRun run;
  support::FakeGameServer server;
};

// When the server refuses a request, the game stores that before it ends the command.
TEST_F(BackendCallerOnAFullDisk, EndsCommandsWhoseResultCannotBeStored) {
  support::ExpectFailures();
  run.Data->User.UserId = 7;
  run.Data->FastProperties.SetResponsePending(true);
  for (const auto refusal : {RESULT_OUT_OF_SYNC, RESULT_NO_SUCH_USER}) {
    CommandResults results;
    BackendCaller::Send<RecordingCommand>(results);
    server.Next();
    disk.IsFull = true;
    for (int i = 0; i < 6 * 60 && results.empty(); ++i, loop.Step())
      if (!server.Requests().empty())
        server.Respond({.resultCode = refusal, .syncId = 1, .lastDeviceId = run.Data->User.DeviceId});
    EXPECT_EQ(results.size(), 1u) << int(refusal);
    disk.IsFull = false;
  }
}

TEST_F(BackendCallerTest, IgnoresResponsesForAnotherAccount) {
  BackendCaller::Send<RecordingCommand>(results);
  server.Next();
  data.User.UserId = Account + 1;
  server.Respond({.syncId = 1});
  EXPECT_EQ(results, CommandResults{"unknown"});
  EXPECT_EQ(data.FastProperties.SyncId(), 0);
}

TEST(BackendCallerOverTheNetwork, EndsEveryCommandWhateverTheServerDoes) {
  enum Behaviour { Late, ByteByByte, WrongPage, ServerError, Truncated, Disconnects };
  std::atomic<int> behaviour = Late;
  support::HttpServer server([&](const support::HttpServer::Request& request) {
    if (request.Body.empty()) return request.Respond(200, "");  // the game may measure the connection
    const auto received = wire::Read<wire::Request>(request.Body);
    const std::string response = wire::Write(wire::Response{
        .messages = {
            {.type = AUTO_LOGIN_ID_RESPONSE, .data = BodyWithStatus(5), .id = received.messages.at(0).id}}});
    const std::string head =
        "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(response.size()) + "\r\n\r\n";
    if (behaviour == Late) request.Sleep(0.3);
    if (behaviour == Late) request.Respond(200, response);
    if (behaviour == WrongPage) request.Respond(200, "<html>Welcome to our airport</html>");
    if (behaviour == ServerError) request.Respond(503, response);
    if (behaviour == Truncated) request.Send(head + response.substr(0, 3));
    if (behaviour != ByteByByte) return;
    for (const char byte : head + response) {
      request.Send({&byte, 1});
      request.Sleep(0.001);
    }
  });
  engine::Loop loop;
  GameRun run;
  engine::CurlHttp network;
  loop.BeforeFrame.Subscribe([&] { network.Poll(); });
  SetAddress("GameServer", server.Url());
  run.Data->User.UserId = 7;
  const std::pair<Behaviour, const char*> cases[] = {{Late, "5"},
                                                     {ByteByByte, "5"},
                                                     {WrongPage, "failed"},
                                                     {ServerError, "failed"},
                                                     {Truncated, "unknown"},
                                                     {Disconnects, "unknown"}};
  for (const auto& [current, expected] : cases) {
    behaviour = current;
    CommandResults results;
    BackendCaller::Send<RecordingCommand>(results);
    for (int i = 0; i < 2000 && results.empty(); ++i) {
      loop.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    EXPECT_EQ(results, CommandResults{expected}) << current;
  }
}

// --- Login ---

TEST_F(BackendCallerTest, LogsInAPlayerWithoutAnAccountFirst) {
  constexpr int64_t newAccount = 9;
  data.User.UserId = 0;
  server.Reply(LOGIN_MSG,
               wire::LoginResponseMessage{.user = wire::UserMetaData{.userId = newAccount, .token = "new"}});
  BackendCaller::Send<RecordingCommand>(results);
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.NextCommands(), Types{LOGIN_MSG});
  EXPECT_FALSE(server.Next().user);
  server.Respond();
  EXPECT_EQ(data.User.Token, "new");
  for (int i = 0; i < 2; ++i) {
    RespondUntil(AUTO_LOGIN_ID_MSG);
    EXPECT_EQ(server.Next().user.value().userId, newAccount);
    server.Respond();
  }
  EXPECT_EQ(results, (CommandResults{"0", "0"}));
}

TEST_F(BackendCallerTest, RestoresAnAccountBeforeSendingAnythingElse) {
  data.User.UserId = 0;
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 200, true, false);
  server.Reply(LOGIN_MSG, wire::LoginResponseMessage{.user = wire::UserMetaData{.userId = 9, .restore = 1}});
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 900}});
  BackendCaller::Send<RecordingCommand>(results);
  BackendCaller::Send<SyncInventoryCommand>();
  ASSERT_EQ(server.NextCommands(), Types{LOGIN_MSG});
  server.Respond();
  ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
  server.Respond();
  EXPECT_EQ(std::ranges::count(RespondToAll(), SYNC_INVENTORY_MSG), 0)
      << "the server already has the balances";
  EXPECT_EQ(data.Inventory.GetItemAmount(InventoryItemType::Coins), 900);
}

TEST_F(BackendCallerTest, SendsAllProgressToANewAccount) {
  data.User.FacebookId = "9001";
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  data.Levels.MarkLevelsSynced(data.Levels.GetUnSyncedLevels());
  BackendCaller::Send<RecordingCommand>(results);
  DenyAccount(90, RESULT_INVALID_TOKEN);
  EXPECT_EQ(data.User.UserId, 0) << "the account must be removed";
  EXPECT_FALSE(data.User.IsConnectedToFb());
  server.Reply(LOGIN_MSG, wire::LoginResponseMessage{.user = wire::UserMetaData{.userId = 9}});
  BackendCaller::Send<SyncLevelCommand>();
  ASSERT_EQ(server.NextCommands(), Types{LOGIN_MSG});
  server.Respond();
  RespondUntil(SYNC_LEVEL_MSG);
  EXPECT_EQ(server.Body<wire::SyncLevelMessage>().progress.at(0).levelNo, 12);
}

// The server may reject an account by mistake, for example because it doesn't know a new account yet.
TEST_F(BackendCallerTest, RemovesAnAccountOnlyIfItIsDeniedForAMinute) {
  BackendCaller::Send<RecordingCommand>(results);
  DenyAccount(15);
  EXPECT_EQ(results, CommandResults{"failed"}) << "the player must not be kept waiting";
  DenyAccount(40);
  ASSERT_TRUE(StepUntil([&] { return !server.Requests().empty(); }));
  RespondToAll();  // by another machine of the server, which knows the account
  BackendCaller::Send<RecordingCommand>(results);
  DenyAccount(60);
  EXPECT_EQ(data.User.UserId, Account) << "the minute must begin again after a success";

  DenyAccount(30);
  EXPECT_EQ(data.User.UserId, 0);
  EXPECT_EQ(data.User.OldUserId(), Account);
  constexpr int64_t acceptedAccount = 8;
  data.User.AddOldUser(acceptedAccount, "guest");
  EXPECT_EQ(data.User.OldUserId(), acceptedAccount) << "accounts that the server knows must come first";
  EXPECT_EQ(server.NextCommands(), Types()) << "an idle phone must not contact the server";
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.NextCommands(), Types{LOGIN_MSG}) << "nothing may be sent without an account";
}

// The server may reject all accounts at once, for example while it is being replaced. So each game must send
// only a few requests.
TEST_F(BackendCallerTest, RepeatsOnlyOneRequestWhileTheAccountIsDenied) {
  int requests = 0;
  for (int i = 0; i < 6; ++i) {
    BackendCaller::Send<RecordingCommand>(results);
    BackendCaller::Send<PingCommand>();
    requests += DenyAccount(10);
  }
  EXPECT_LT(requests, 10);
  EXPECT_GE(results.size(), 5u) << "no command may wait much longer than 10 seconds";
}

// The server rejects the login as out of sync. The login is retried once. If it fails again, the commands
// that wait for it fail, too.
TEST_F(BackendCallerTest, NeverLetsALoginWaitForItself) {
  data.User.UserId = 0;
  BackendCaller::Send<RecordingCommand>(results);
  for (int i = 0; i < 2; ++i) {
    ASSERT_EQ(server.NextCommands(), Types{LOGIN_MSG});
    server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .lastDeviceId = data.User.DeviceId});
  }
  Steps(3);
  EXPECT_EQ(results, CommandResults{"failed"});
  EXPECT_EQ(server.NextCommands(), Types());
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.NextCommands(), Types{LOGIN_MSG});
}

TEST_F(BackendCallerTest, FailsCommandsThatWaitedForAFailedLogin) {
  data.User.UserId = 0;
  BackendCaller::Send<RecordingCommand>(results);
  BackendCaller::Send<RecordingCommand>(results);
  server.Next();
  server.Respond(Timeout);
  Steps(3);
  EXPECT_EQ(results, (CommandResults{"failed", "failed"}));
  BackendCaller::Send<RecordingCommand>(results);
  EXPECT_EQ(server.NextCommands(), Types{LOGIN_MSG});
}

}  // namespace
}  // namespace game
