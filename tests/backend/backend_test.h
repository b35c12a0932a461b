// A player with an account, before the first scene.
#pragma once

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "backend/backend_caller.h"
#include "engine/files.h"
#include "support/hand_game_server.h"

namespace game {

using enum wire::MessageTypes;
using enum wire::ResultCodes;
using Types = std::vector<wire::MessageTypes>;

struct BackendTest : testing::Test {
  engine::MemoryFiles files;
  engine::Loop loop;
  GameRun run;
  support::HandGameServer server;
  PlayerData& data = *run.Data;

  BackendTest() {
    data.User.UserId = 7;
    data.User.Token = "secret";
    data.User.WriteToDb();
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
};

}  // namespace game
