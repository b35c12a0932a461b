// What push notifications are chosen by. None are connected; UserIdHelper::PushTagChanged tells of new
// values.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

struct PushTags {
  using Tags = std::map<std::string, std::string, std::less<>>;
  struct Changes {
    Tags Send;
    std::vector<std::string> Delete;
  };

  // Compares what the notification service knows of the player with what is true.
  static Changes OnTagsRecieved(const Tags& tags);
};

}  // namespace game
