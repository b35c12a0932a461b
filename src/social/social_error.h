// Error that the teams server returns when it rejects a request.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct SocialError {
  enum Number {
    None = 0,  // the request succeeded, or failed for an unknown reason
    WrongHost = 1000,
    TeamIsFull = 3003,
    JoinPending = 3004,  // the team is closed, so its leader has to accept the player
    WasRejected = 3005,
    WasKicked = 3006,
    RequestedTooEarly = 3009,
    LevelTooLow = 3015,
    LeftTooRecently = 3016,
    NotInTeam = 4003,
    AlreadyInTeam = 4004,
    NotFound = 4007  // the subject of the request no longer exists
  };

  SocialError() = default;
  explicit SocialError(const engine::Value& map);

  int64_t ErrorNo = None;  // a Number, or any other error number from the server
  std::string ErrorMessage;
  std::string Host;   // WrongHost: the host to use instead
  int64_t Level = 0;  // LevelTooLow: the required level
  int64_t TeamId = 0, UserId = 0;
  int64_t ServerTime = 0;  // milliseconds
  // When the player may ask for lives again, in milliseconds of server time. For LeftTooRecently: how many
  // milliseconds until the player may give a life.
  int64_t Time = 0;

  // Whether the server and the game may disagree about the player's team.
  bool MayBeTeamMismatch() const {
    return ErrorNo == None || ErrorNo == NotInTeam || ErrorNo == AlreadyInTeam;
  }
  // Describes the error for the log.
  std::string Text() const;
};

}  // namespace game
