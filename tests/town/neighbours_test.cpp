// How simulated players reply to the player's messages.
#include "town/neighbours.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/loop.h"

namespace town {
namespace {

struct NeighboursTest : testing::Test {
  engine::FakeClock Clock;
  engine::MemoryFiles Files;
  engine::Loop Loop;
  town::World World;
  TeamsServer Teams{World};
  Bots Others{World, Teams, 5};

  // Sends a message from the player. Returns the replies within the next minute, each with the number of
  // frames until it arrived.
  std::vector<std::pair<std::string, int>> Say(Resident& player, const char* text) {
    std::vector<std::pair<std::string, int>> replies;
    int frame = 0;
    const uint64_t listening = Teams.LineSent.Subscribe([&](const Resident& speaker, const ChatLine& line) {
      if (speaker.IsBot()) replies.emplace_back(line.Message.AsString(), frame);
    });
    Teams.HandleRequest(player, "request-msg", {text});
    for (; frame < 3600; ++frame) {
      Clock.Advance(engine::StepSeconds);
      Loop.Step();
      Others.Update();
    }
    Teams.LineSent.Unsubscribe(listening);
    return replies;
  }
};

TEST_F(NeighboursTest, ReplySometimesAndNeverTheSameTwiceInARow) {
  Resident& player = World.AddPlayer();
  player.Name = "Zora";
  Teams.HandleRequest(player, "request-join-team", {101});
  Say(player, "Hello!");
  for (const char* text : {"I won!", "Who helps me?"}) {
    std::set<int> pauses;
    std::set<std::string> lines;
    std::string last;
    int replyCount = 0;
    for (int i = 0; i < 24; ++i)
      for (const auto& [line, pause] : Say(player, text)) {
        EXPECT_NE(std::exchange(last, line), line);
        lines.insert(line);
        pauses.insert(pause / 60);
        ++replyCount;
      }
    const bool isQuestion = std::string_view(text).ends_with('?');
    EXPECT_EQ(lines.size(), isQuestion ? 6u : 12u);
    EXPECT_GT(pauses.size(), 4u);
    EXPECT_TRUE(isQuestion ? replyCount == 24 : replyCount >= 8 && replyCount <= 18) << replyCount;
  }
}

}  // namespace
}  // namespace town
