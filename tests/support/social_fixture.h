// Player on the map, with a teams server that is driven by the test.
#pragma once

#include <functional>
#include <stdexcept>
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

// Numbers sent by the teams server, whose messages are described in src/social/README.md. They are repeated
// here so that tests notice if the game changes its own.
enum class TeamEvent { Left = 1, Joined = 2, CameOnline = 6, WasAccepted = 7, BecameLeader = 8 };
enum class TeamError {
  Other = 1,
  WrongHost = 1000,
  TeamIsFull = 3003,
  LeaderWasAsked = 3004,
  WasRejected = 3005,
  WasKicked = 3006,
  LeftTooRecently = 3016,
  NotInTeam = 4003,
  NotFound = 4007
};

// Example:
//   SocialFixture game;
//   game.LogIn(R"({"id":7,"nick":"Zoë","teamId":0})");
//   game.Hub().JoinToTeam(106, {JoinReason::JOIN});
//   EXPECT_EQ(game.TakeReceivedEvents(), R"(["request-join-team",106,61])");
struct SocialFixture {
  engine::FakeClock Clock;
  engine::FakeHttp Http;
  ::support::FakeSocketIo Server;
  MapFixture Map{{.LevelsWon = 60}};  // so the game reports level 61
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
  // Advances until the condition is true, for a minute at most. Meanwhile, the server keeps an open
  // connection alive. Returns whether the condition is true.
  bool WaitUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 600 && !condition(); ++i) {
      if (!Server.Connections().empty() && Server.Connections().back().Open) Server.Ping();
      Advance(0.1);
    }
    return condition();
  }
  // Waits until the game connects to the server. It pauses between attempts.
  void WaitForConnection() {
    if (!WaitUntil([this] { return !Server.Connections().empty(); }))
      throw std::runtime_error("the game doesn't connect to the teams server");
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
  // Reports an event in the team. `player`: the record of the player, or just their id if they became the
  // leader.
  void Report(TeamEvent event, std::string_view player) {
    Server.Emit("do-show-message",
                "{\"type\":" + std::to_string(int(event)) + ",\"msg\":" + std::string(player) + "}");
  }
  // Responds with an error to a request such as "join-team". `details`: further fields of the error.
  void Reject(const std::string& request, TeamError error, const std::string& details = "") {
    Server.Emit("response-" + request,
                "{\"errNo\":" + std::to_string(int(error)) + (details.empty() ? "" : ",") + details + "}");
  }
  // Returns the events that the game has sent over the latest connection since the last call, as JSON,
  // separated by spaces.
  std::string TakeReceivedEvents() {
    std::string text;
    const auto all = Server.ReceivedEvents();
    if (_connection != Server.Newest().Number) _receivedCount = 0;
    _connection = Server.Newest().Number;
    for (; _receivedCount < all.size(); ++_receivedCount)
      text += (text.empty() ? "" : " ") + all[_receivedCount];
    return text;
  }

 private:
  uint64_t _connection = 0;
  size_t _receivedCount = 0;
};

// Returns how many of the events have this name. `events`: the result of TakeReceivedEvents.
inline int CountEvents(const std::string& events, const std::string& name) {
  int count = 0;
  for (size_t at = 0; (at = events.find("[\"" + name + "\"", at)) != events.npos; ++at) ++count;
  return count;
}

}  // namespace game::support
