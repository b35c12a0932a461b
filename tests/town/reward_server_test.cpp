#include "town/reward_server.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/value.h"

namespace town {
namespace {

TEST(RewardServer, LetsNewPlayersWithdrawMoneyAfterAFewWins) {
  engine::FakeClock clock;
  engine::MemoryFiles files;
  World world;
  RewardServer server(world);
  std::vector<engine::HttpField> form;
  const auto send = [&](const char* operation, std::vector<engine::HttpField> more = {}) {
    more.insert(more.end(), form.begin(), form.end());
    return engine::Value::Parse(server.Respond(operation, more).Body);
  };
  engine::Value player = send("register");
  form = {{"Token", player["Token"].AsString().substr(5)}};  // after "town."
  int wins = 0;
  for (; wins < 10 && player["Usd"].AsNumber() < 2000; ++wins) {
    send("reward", {{"RewardId", std::to_string(int(player["LId"].AsNumber()))}});
    player = send("login");
  }
  EXPECT_LE(wins, 3);
  EXPECT_EQ(send("goods/20", {{"GCount", "0"}, {"Account", "me"}})["GCount"].AsNumber(), 1);
  clock.SetUtcSeconds(clock.UtcSeconds() - 1800);
  EXPECT_EQ(send("gonext")["Strength"].AsNumber(), 4) << "setting the clock back must not cost lives";
}

}  // namespace
}  // namespace town
