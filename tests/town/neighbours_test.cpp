// How simulated players reply to the player's messages.
#include "town/neighbours.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/texts.h"

namespace town {
namespace {

constexpr int RocketBakery = 101;  // a team of the town that anybody may join

struct NeighboursTest : testing::Test {
  engine::FakeClock Clock;
  engine::MemoryFiles Files;
  engine::Loop Loop;
  town::World World;
  TeamsServer Teams{World};
  Bots Others{World, Teams, 5};

  // Connects the player, as the game does when it starts.
  static void LogIn(TeamsServer& teams, const Resident& player) {
    teams.Open({});
    teams.Poll();
    teams.Send(1, engine::Format(R"(42["reply-Authenticate",{{"userId":"{0}","token":"{1}"}}])", player.Id,
                                 player.Token));
  }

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
  Teams.HandleRequest(player, "request-join-team", {RocketBakery});
  Say(player, "Hello!");

  constexpr size_t messageCount = 24;
  const Phrases& phrases = PhrasesIn(engine::Language());
  const struct {
    const char* Message;
    size_t MinReplies, MaxReplies, PhraseCount;
  } cases[] = {{"I won!", messageCount / 3, messageCount * 3 / 4, std::size(phrases.Replies)},
               {"Who helps me?", messageCount, messageCount, std::size(phrases.Advice)}};
  for (const auto& [message, minReplies, maxReplies, phraseCount] : cases) {
    SCOPED_TRACE(message);
    std::vector<std::string> replies;
    std::set<int> delays;  // in seconds
    for (size_t i = 0; i < messageCount; ++i)
      for (const auto& [reply, frames] : Say(player, message)) {
        if (!replies.empty()) EXPECT_NE(replies.back(), reply);
        replies.push_back(reply);
        delays.insert(frames / 60);
      }
    EXPECT_GE(replies.size(), minReplies);
    EXPECT_LE(replies.size(), maxReplies);
    const std::set<std::string> different(replies.begin(), replies.end());
    EXPECT_EQ(different.size(), std::min(replies.size(), phraseCount)) << "unused phrases must come first";
    EXPECT_GT(delays.size(), 4u) << "the neighbours must not reply like clockwork";
  }
}

// The neighbours' plans are lost when the game is closed, so they have to answer pending requests later.
TEST_F(NeighboursTest, AnswerRequestsFromBeforeARestart) {
  constexpr int nightOwls = 102;  // a team whose leader has to accept new members
  Resident& player = World.AddPlayer();
  player.Level = 30;
  const auto restartAndWait = [&] {
    TeamsServer teams(World);
    Bots others(World, teams, 5);
    LogIn(teams, player);
    for (int frame = 0; frame < 3600; ++frame, teams.Poll(), others.Update()) Loop.Step();
  };
  Teams.HandleRequest(player, "request-join-team", {nightOwls});
  restartAndWait();
  EXPECT_EQ(player.TeamId, nightOwls);

  player.Inbox.clear();
  Teams.HandleRequest(player, "request-ask-help");
  restartAndWait();
  EXPECT_FALSE(player.Inbox.empty()) << "they must give lives";
}

}  // namespace
}  // namespace town
