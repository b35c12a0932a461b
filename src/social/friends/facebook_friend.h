// A Facebook friend who plays the game or can be invited to it.
#pragma once

#include <string>

namespace game {

struct FacebookFriend {
  std::string Id;
  std::string Name;       // without unreadable characters
  std::string ImagePath;  // URL of the picture

  bool operator==(const FacebookFriend&) const = default;
};

}  // namespace game
