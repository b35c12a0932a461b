#include "engine/socket_io.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/loop.h"
#include "support/fake_socket_io.h"

namespace engine {
namespace {

// A game that connects to a simulated server, and records the events of the connection.
struct ConnectedGame {
  FakeClock Clock;
  support::FakeSocketIo Server;
  Loop GameLoop;
  std::unique_ptr<SocketIo> Socket = std::make_unique<SocketIo>("https://example.com/socket.io/");
  std::string Recorded;

  ConnectedGame() {
    for (const char* event : {"connect", "disconnect", "news"})
      Socket->On(event, [this, event](const Value& arguments) {
        Recorded += std::string(event) + arguments.Text() + " ";
      });
    Socket->OnError = [this](SocketError error, const std::string&) {
      Recorded += std::string(EnumNames(error)[size_t(error)]) + (Socket->IsOpen() ? "! " : " ");
    };
    Advance(0);
  }
  void Advance(double seconds) {
    Clock.Advance(seconds);
    GameLoop.Step(false);
  }
  std::string TakeRecorded() { return std::exchange(Recorded, {}); }
};

TEST(SocketIo, SendsAndReceivesEvents) {
  ConnectedGame game;
  ASSERT_EQ(game.Server.Connections().size(), 1u);
  EXPECT_EQ(game.Server.Connections()[0].Request.Url,
            "https://example.com/socket.io/?EIO=4&transport=websocket");
  game.Socket->Emit("early");
  game.Server.Accept();
  game.Server.SendToGame(R"(0{"sid":"a","pingInterval":10000,"pingTimeout":5000})");
  game.Server.Emit("news", "1");
  EXPECT_EQ(game.Recorded, "") << "before the handshake, a reply would be lost";
  game.Server.SendToGame("40{}");
  EXPECT_EQ(game.TakeRecorded(), "connect[] news[1] ");

  game.Server.Emit("news", R"(null,{"id":5000000001,"nick":"ü"},[])");
  game.Server.SendToGame(R"(4217["news"])");  // 17 is the acknowledgement id
  game.Server.Emit("nobody", "1");
  EXPECT_EQ(game.TakeRecorded(), R"(news[null,{"id":5000000001,"nick":"ü"},[]] news[] )");
  for (const char* broken :
       {"", "4", "42", "42{}", "42[]", "42[1]", R"(42["news",{"cut o)", R"(42["connect"])", "43[]", "9"})
    game.Server.SendToGame(broken);
  game.Server.SendToGame("42[\"news\"," + std::string(1000000, '['));
  EXPECT_EQ(game.TakeRecorded(), "");

  game.Server.SendToGame("2");
  Value player = Value::Object();
  player.Set("level", 100000);
  game.Socket->Emit("request", {player, 5000000001.0, true});
  EXPECT_EQ(game.Server.Connections()[0].Sent,
            (std::vector<std::string>{"40", "3", R"(42["request",{"level":100000},5000000001,true])"}));
}

TEST(SocketIo, ReconnectsWhenTheConnectionIsLost) {
  ConnectedGame game;
  game.Server.End(SocketError::ConnectionFailed);
  game.Advance(0.4);
  EXPECT_TRUE(game.Server.Connections().empty());
  game.Advance(1.1);
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeRecorded(), "ConnectionFailed connect[] ");

  game.Server.End(SocketError::ConnectionLost);
  game.Advance(3);
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeRecorded(), "ConnectionLost! disconnect[] connect[] ");

  // The connection counts as lost after 15 seconds without any data.
  game.Advance(14);
  game.Server.SendToGame("2");
  game.Advance(14);
  game.Server.SendPartToGame();  // a part of a long message on a slow connection
  game.Advance(14);
  EXPECT_EQ(game.TakeRecorded(), "");
  game.Advance(2);
  EXPECT_EQ(game.TakeRecorded(), "ConnectionLost! disconnect[] ");
  EXPECT_TRUE(game.Server.Connections().empty());

  // On the first attempt, the handshake is never completed; on the second one, the server rejects the
  // connection.
  game.Advance(6);
  game.Server.Accept();
  game.Advance(10);
  game.Advance(12);
  game.Server.Accept();
  game.Server.SendToGame(R"(44{"message":"full"})");
  EXPECT_EQ(game.TakeRecorded(), "ConnectionTimedOut ConnectionFailed ");
}

TEST(SocketIo, TriesAFailingServerLessAndLessOften) {
  ConnectedGame game;
  std::vector<double> calls;
  for (; game.Clock.SecondsSinceStart() < 3600; game.Advance(0.1)) {
    if (game.Server.Connections().empty()) continue;
    calls.push_back(game.Clock.SecondsSinceStart());
    game.Server.End(SocketError::ConnectionFailed);
  }
  EXPECT_LE(calls[1], 1.6);
  EXPECT_GE(calls.size(), 60u);
  EXPECT_LE(calls.size(), 120u);
}

TEST(SocketIo, DoesNotReconnectAfterOneSideHasClosedTheConnection) {
  ConnectedGame game;
  game.Server.AcceptConnection();
  game.Server.SendToGame("41");  // the player has connected elsewhere
  game.Advance(100);
  EXPECT_EQ(game.TakeRecorded(), "connect[] disconnect[] ");
  EXPECT_TRUE(game.Server.Connections().empty());

  game.Socket = std::make_unique<SocketIo>("https://example.com/socket.io/");
  game.Socket->On("disconnect", [&](auto&) { game.Recorded += "bye "; });
  game.Socket->On("news", [&](auto&) { game.Socket->Close(); });
  game.Advance(0);
  game.Server.AcceptConnection();
  game.Server.Emit("news");
  game.Advance(100);
  EXPECT_EQ(game.TakeRecorded(), "bye ");
  EXPECT_TRUE(game.Server.Connections().empty());
}

TEST(SocketIo, CanBeDestroyedByAHandler) {
  for (const char* event : {"connect", "news", "disconnect", ""}) {
    ConnectedGame game;
    const auto destroy = [&] { game.Socket.reset(); };
    if (*event)
      game.Socket->On(event, [&](auto&) { destroy(); });
    else
      game.Socket->OnError = [&](auto, auto&) { destroy(); };
    game.Server.Accept();
    game.Server.SendToGame("0{}");
    game.Server.Emit("news");
    game.Server.SendToGame("40");
    if (game.Socket) game.Server.End(SocketError::ConnectionLost);
    EXPECT_FALSE(game.Socket) << event;
    EXPECT_TRUE(game.Server.Connections().empty()) << event;
    game.Advance(10);
  }
}

}  // namespace
}  // namespace engine
