// Why the teams server refused a request.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct SocialError {
  enum Number {
    None = 0,  // the request succeeded, or nobody knows why it failed
    AnotherHost = 1000,
    TeamIsFull = 3003,
    IsPending = 3004,  // a closed team: its leader was asked
    WasRejected = 3005,
    WasKicked = 3006,
    AskedTooEarly = 3009,
    LevelTooLow = 3015,
    LeftTooRecently = 3016,
    InNoTeam = 4003,
    InTeamAlready = 4004,
    NothingThere = 4007  // what the request is about has gone
  };

  SocialError() = default;
  explicit SocialError(const engine::Value& map);

  int64_t ErrorNo = None;  // one of Number, or any other of the server's
  std::string ErrorMessage;
  std::string Host;   // AnotherHost: where to go on
  int64_t Level = 0;  // LevelTooLow: the level that is wanted
  int64_t TeamId = 0, UserId = 0;
  int64_t ServerTime = 0;  // milliseconds
  int64_t Time = 0;        // when one may ask again (server time), or the milliseconds left

  // The server sees the player in another team than the game does, or may do so.
  bool IsAboutOtherTeam() const { return ErrorNo == None || ErrorNo == InNoTeam || ErrorNo == InTeamAlready; }
  // For the log.
  std::string Text() const;
};

}  // namespace game
