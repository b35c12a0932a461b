#include "engine/socket_io.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/loop.h"
#include "support/fake_socket_io.h"

namespace engine {
namespace {

// A game that is connected to a simulated server, and records the events of the connection.
struct Game {
  FakeClock Clock;
  support::FakeSocketIo Server;
  Loop Frames;
  std::unique_ptr<SocketIo> Socket = std::make_unique<SocketIo>("https://example.com/socket.io/");
  std::string Told;

  Game() {
    for (const char* event : {"connect", "disconnect", "news"})
      Socket->On(event, [this, event](const Value& arguments) {
        Told += std::string(event) + arguments.Text() + " ";
      });
    Socket->OnError = [this](SocketError error, const std::string&) {
      Told += std::string(EnumNames(error)[size_t(error)]) + (Socket->IsOpen() ? "! " : " ");
    };
    Pass(0);
  }
  void Pass(double seconds) {
    Clock.Advance(seconds);
    Frames.Step(false);
  }
  std::string TakeTold() { return std::exchange(Told, {}); }
};

TEST(SocketIo, SendsAndReceivesEvents) {
  Game game;
  ASSERT_EQ(game.Server.Connections().size(), 1u);
  EXPECT_EQ(game.Server.Connections()[0].Request.Url,
            "https://example.com/socket.io/?EIO=4&transport=websocket");
  game.Socket->Emit("early");
  game.Server.Accept();
  game.Server.SendToGame(R"(0{"sid":"a","pingInterval":10000,"pingTimeout":5000})");
  game.Server.Emit("news", "1");
  EXPECT_EQ(game.Told, "") << "before the handshake, a reply would be lost";
  game.Server.SendToGame("40{}");
  EXPECT_EQ(game.TakeTold(), "connect[] news[1] ");

  game.Server.Emit("news", R"(null,{"id":5000000001,"nick":"ü"},[])");
  game.Server.SendToGame(R"(4217["news"])");  // with a number for an acknowledgement
  game.Server.Emit("nobody", "1");
  EXPECT_EQ(game.TakeTold(), R"(news[null,{"id":5000000001,"nick":"ü"},[]] news[] )");
  for (const char* broken :
       {"", "4", "42", "42{}", "42[]", "42[1]", R"(42["news",{"cut o)", R"(42["connect"])", "43[]", "9"})
    game.Server.SendToGame(broken);
  game.Server.SendToGame("42[\"news\"," + std::string(1000000, '['));
  EXPECT_EQ(game.TakeTold(), "");

  game.Server.SendToGame("2");
  Value player = Value::Object();
  player.Set("level", 100000);
  game.Socket->Emit("request", {player, 5000000001.0, true});
  EXPECT_EQ(game.Server.Connections()[0].Sent,
            (std::vector<std::string>{"40", "3", R"(42["request",{"level":100000},5000000001,true])"}));
}

TEST(SocketIo, ReconnectsWhenTheConnectionIsLost) {
  Game game;
  game.Server.End(SocketError::ConnectionFailed);
  game.Pass(0.4);
  EXPECT_TRUE(game.Server.Connections().empty());
  game.Pass(1.1);
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeTold(), "ConnectionFailed connect[] ");

  game.Server.End(SocketError::ConnectionLost);
  game.Pass(3);
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeTold(), "ConnectionLost! disconnect[] connect[] ");

  // The connection counts as lost after 15 seconds without any data.
  game.Pass(14);
  game.Server.SendToGame("2");
  game.Pass(14);
  game.Server.SendPartToGame();  // a part of a long text on a slow connection
  game.Pass(14);
  EXPECT_EQ(game.TakeTold(), "");
  game.Pass(2);
  EXPECT_EQ(game.TakeTold(), "ConnectionLost! disconnect[] ");
  EXPECT_TRUE(game.Server.Connections().empty());

  // In the first attempt, the handshake is never completed; in the second one, the server refuses the
  // connection.
  game.Pass(6);
  game.Server.Accept();
  game.Pass(10);
  game.Pass(12);
  game.Server.Accept();
  game.Server.SendToGame(R"(44{"message":"full"})");
  EXPECT_EQ(game.TakeTold(), "ConnectionTimedOut ConnectionFailed ");
}

TEST(SocketIo, TriesAFailingServerLessAndLessOften) {
  Game game;
  std::vector<double> calls;
  for (; game.Clock.SinceStart() < 3600; game.Pass(0.1)) {
    if (game.Server.Connections().empty()) continue;
    calls.push_back(game.Clock.SinceStart());
    game.Server.End(SocketError::ConnectionFailed);
  }
  EXPECT_LE(calls[1], 1.6);
  EXPECT_GE(calls.size(), 60u);
  EXPECT_LE(calls.size(), 120u);
}

TEST(SocketIo, DoesNotReconnectAfterOneSideHasClosedTheConnection) {
  Game game;
  game.Server.AcceptConnection();
  game.Server.SendToGame("41");  // the player has connected elsewhere
  game.Pass(100);
  EXPECT_EQ(game.TakeTold(), "connect[] disconnect[] ");
  EXPECT_TRUE(game.Server.Connections().empty());

  game.Socket = std::make_unique<SocketIo>("https://example.com/socket.io/");
  game.Socket->On("disconnect", [&](auto&) { game.Told += "bye "; });
  game.Socket->On("news", [&](auto&) { game.Socket->Close(); });
  game.Pass(0);
  game.Server.AcceptConnection();
  game.Server.Emit("news");
  game.Pass(100);
  EXPECT_EQ(game.TakeTold(), "bye ");
  EXPECT_TRUE(game.Server.Connections().empty());
}

TEST(SocketIo, CanBeDestroyedByAHandler) {
  for (const char* event : {"connect", "news", "disconnect", ""}) {
    Game game;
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
    game.Pass(10);
  }
}

}  // namespace
}  // namespace engine
