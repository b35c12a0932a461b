#include "engine/socket_io.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/loop.h"
#include "support/fake_socket_io.h"

namespace engine {
namespace {

// Some tests send packets as they are on the wire. Each begins with its type: "0" handshake, "2" ping,
// "3" pong, "40" connected, "41" disconnected, "42" event, "44" connection refused.

constexpr double MaxWait = 60;  // seconds

// A game that connects to a simulated server. Records events with their arguments ("news[1]") and errors,
// with a "!" after errors of an open connection ("ConnectionLost!").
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
  // Waits until the game connects, and returns how many seconds that has taken. Gives up after MaxWait.
  double WaitForConnection() {
    double seconds = 0;
    for (; Server.Connections().empty() && seconds < MaxWait; seconds += 0.1) Advance(0.1);
    return seconds;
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

  game.Server.Ping();
  Value player = Value::Object();
  player.Set("level", 100000);
  game.Socket->Emit("request", {player, 5000000001.0, true});
  EXPECT_EQ(game.Server.Connections()[0].Sent,
            (std::vector<std::string>{"40", "3", R"(42["request",{"level":100000},5000000001,true])"}));
}

TEST(SocketIo, ReconnectsAfterAPauseIfTheConnectionFailsOrIsLost) {
  ConnectedGame game;
  game.Server.End(SocketError::ConnectionFailed);
  ASSERT_NEAR(game.WaitForConnection(), 1, 0.6) << "the pause is partly random";
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeRecorded(), "ConnectionFailed connect[] ");

  game.Server.End(SocketError::ConnectionLost);
  ASSERT_NEAR(game.WaitForConnection(), 2, 1.1) << "each pause is twice as long as the last one";
  game.Server.AcceptConnection();
  EXPECT_EQ(game.TakeRecorded(), "ConnectionLost! disconnect[] connect[] ");
}

TEST(SocketIo, ReconnectsIfNoDataArrives) {
  ConnectedGame game;
  game.Server.AcceptConnection();
  game.TakeRecorded();
  constexpr double timeout = 10 + 5;  // the server's ping interval and ping timeout
  game.Advance(timeout - 1);
  game.Server.Ping();
  game.Advance(timeout - 1);
  ASSERT_TRUE(game.Socket->IsOpen()) << "a ping must restart the timeout";
  game.Server.SendPartToGame();
  game.Advance(timeout - 1);
  ASSERT_TRUE(game.Socket->IsOpen()) << "a part of a long message must also restart it";
  game.Advance(2);
  EXPECT_EQ(game.TakeRecorded(), "ConnectionLost! disconnect[] ");
  EXPECT_TRUE(game.Server.Connections().empty());
  EXPECT_LT(game.WaitForConnection(), MaxWait);
}

TEST(SocketIo, ReconnectsIfTheHandshakeIsNotCompleted) {
  ConnectedGame game;
  game.Server.Accept();
  game.Advance(SocketIo::Options().ConnectTimeout);
  EXPECT_EQ(game.TakeRecorded(), "ConnectionTimedOut ");
  ASSERT_LT(game.WaitForConnection(), MaxWait);
  game.Server.Accept();
  game.Server.SendToGame(R"(44{"message":"full"})");
  EXPECT_EQ(game.TakeRecorded(), "ConnectionFailed ");
  EXPECT_LT(game.WaitForConnection(), MaxWait);
}

TEST(SocketIo, TriesAFailingServerLessAndLessOften) {
  ConnectedGame game;
  std::vector<double> attempts;  // times
  constexpr double hour = 3600;
  for (; game.Clock.SecondsSinceStart() < hour; game.Advance(0.1)) {
    if (game.Server.Connections().empty()) continue;
    attempts.push_back(game.Clock.SecondsSinceStart());
    game.Server.End(SocketError::ConnectionFailed);
  }
  ASSERT_GE(attempts.size(), 60u);
  EXPECT_LE(attempts.size(), 120u);
  EXPECT_LE(attempts[1], 1.6) << "the first pause must be short";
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
  for (const char* event : {"connect", "news", "disconnect", "" /* OnError */}) {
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
