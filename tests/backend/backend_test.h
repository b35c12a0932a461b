// Test fixture for a player with an account, before the first scene is loaded.
#pragma once

#include <gtest/gtest.h>

#include <functional>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "support/fake_game_server.h"

namespace game {

using enum wire::MessageTypes;
using enum wire::ResultCodes;
using Types = std::vector<wire::MessageTypes>;

struct BackendTest : testing::Test {
  static constexpr int64_t Account = 7;  // the player's account

  // What `server` can respond if a request fails. After a timeout, the game can't know whether the request
  // has arrived.
  static inline const engine::HttpResponse NoNetwork{.Result = engine::HttpResult::Error};
  static inline const engine::HttpResponse Timeout{.Result = engine::HttpResult::TimedOut,
                                                   .RequestSent = true};

  engine::FakeClock clock;
  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  support::FakeGameServer server;
  PlayerData& data = *run.Data;

  BackendTest() {
    data.User.UserId = Account;
    data.User.Token = "secret";
    data.User.WriteToDb();
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  // Steps until the condition is true, for 20 seconds of game time at most. Returns whether it is true.
  bool StepUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 20 * 60 && !condition(); ++i) loop.Step();
    return condition();
  }
  // Lets six seconds pass, because the game waits a few seconds before it retries some requests.
  void WaitForRetry() {
    clock.Advance(6);
    Steps(6 * 60);
  }

  // Responds to all requests until the game sends only this command, even if the game pauses in between.
  void RespondUntil(wire::MessageTypes command) {
    for (int tries = 0; server.NextCommands() != Types{command}; ++tries) {
      ASSERT_LT(tries, 20) << "the game doesn't send command " << int(command);
      if (server.Requests().empty())
        WaitForRetry();
      else
        server.Respond();
    }
  }
  // Responds to requests until the game sends no more. Returns their commands. `response`: see
  // FakeGameServer; by default, reports success.
  template <class... Response>
  Types RespondToAll(const Response&... response) {
    Types received;
    for (Types next; !(next = server.NextCommands()).empty(); server.Respond(response...)) {
      received.insert(received.end(), next.begin(), next.end());
      if (received.size() < 100) continue;
      ADD_FAILURE() << "the game must not send requests endlessly";
      break;
    }
    return received;
  }
};

}  // namespace game
