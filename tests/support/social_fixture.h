// Player on the map, with a teams server that is driven by the test.
#pragma once

#include <string>
#include <string_view>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "support/fake_socket_io.h"
#include "support/map_fixture.h"

namespace game::support {

// Example:
//   SocialFixture game;
//   game.LogIn(R"({"id":7,"nick":"Zoë","teamId":0})");
//   game.Hub().JoinToTeam(106, {JoinReason::JOIN});
//   EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])");
struct SocialFixture {
  engine::FakeClock Clock;
  engine::FakeHttp Http;
  ::support::FakeSocketIo Server;
  MapFixture Map{{.LevelsWon = 60}};
  PlayerData& Player = *Map.Run.Data;

  explicit SocialFixture(int64_t userId = 7) {
    Player.User.UserId = userId;
    Player.User.Token = "secret";
    for (int i = 1; i <= 4; ++i)
      SetAddress("Socket" + std::to_string(i), "https://host" + std::to_string(i) + ".example/socket.io/");
    SetAddress("SocketHealthCheck", "https://host1.example/status/");
    Map.StepUntilSettled();
    Advance(0.1);
  }
  SocialHelper& Hub() const { return *SocialHelper::Instance(); }
  SocialSession& Session() const { return *Hub().CurrentSession; }

  // Advances the game and the clock.
  void Advance(double seconds) {
    for (int i = 0; i <= int(seconds * 60); ++i) {
      Clock.Advance(1 / 60.0);
      Http.Poll();
      Server.Poll();
      Map.Step();
    }
  }
  // Steps until the game connects to the server, which can take a while because it pauses between attempts.
  void WaitForConnection() {
    for (int i = 0; i < 600 && Server.Connections().empty(); ++i) Advance(0.1);
  }
  // Accepts the connection and the login. `player` is the server's record of the player.
  void LogIn(std::string_view player = R"({"id":7,"nick":"Zoë"})") {
    WaitForConnection();
    Server.AcceptConnection();
    Server.Emit("do-Authenticate");
    Server.Emit("do-Authenticate-Result", "true," + std::string(player));
    Server.Emit("response-suggest-team", "null,[]");
    TakeReceivedEvents();
  }
  // Returns the events that the game has sent over the latest connection since the last call, as JSON,
  // separated by spaces.
  std::string TakeReceivedEvents() {
    std::string text;
    const auto all = Server.ReceivedEvents();
    if (_connection != Server.Connections().back().Number) _receivedCount = 0;
    _connection = Server.Connections().back().Number;
    for (; _receivedCount < all.size(); ++_receivedCount)
      text += (text.empty() ? "" : " ") + all[_receivedCount];
    return text;
  }

 private:
  uint64_t _connection = 0;
  size_t _receivedCount = 0;
};

}  // namespace game::support
