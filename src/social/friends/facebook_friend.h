// A friend of the player at Facebook.
#pragma once

#include <string>

namespace game {

struct FacebookFriend {
  std::string Id;
  std::string Name;       // fit to be shown
  std::string ImagePath;  // the address of the picture

  bool operator==(const FacebookFriend&) const = default;
};

}  // namespace game
