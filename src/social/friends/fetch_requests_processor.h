// What friends have asked of the player at Facebook.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "social/friends/facebook_session.h"

namespace game {

struct FBRequest {
  std::string Id, Name;  // of the friend
  std::string Data;      // what it is about ("invite")
  std::string RequestId;

  // For the log.
  std::string Text() const;
};

struct FetchRequestsProcessor {
  // Those in an answer of Facebook; none when it holds no list of them.
  static std::optional<std::vector<FBRequest>> Read(const FacebookAnswer& answer);
};

}  // namespace game
