// Requests that friends have sent to the player on Facebook.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "social/friends/facebook_session.h"

namespace game {

struct FBRequest {
  std::string Id, Name;  // of the friend
  std::string Data;      // type of request ("invite")
  std::string RequestId;

  // Describes the request for the log.
  std::string Text() const;
};

struct FetchRequestsProcessor {
  // Reads the requests in a response from Facebook. Returns nothing if it contains no list.
  static std::optional<std::vector<FBRequest>> Read(const FacebookResponse& response);
};

}  // namespace game
