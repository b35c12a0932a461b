// Test fixture for a player with an account, before the first scene is loaded.
#pragma once

#include <gtest/gtest.h>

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
  engine::FakeClock clock;
  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  support::FakeGameServer server;
  PlayerData& data = *run.Data;

  BackendTest() {
    data.User.UserId = 7;
    data.User.Token = "secret";
    data.User.WriteToDb();
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  // Lets six seconds pass, because the game waits a few seconds before it retries some requests.
  void WaitForRetry() {
    clock.Advance(6);
    Steps(6 * 60);
  }
};

}  // namespace game
