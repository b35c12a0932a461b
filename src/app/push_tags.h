// Tags by which push notifications select players. No notification service is connected yet;
// UserIdHelper::PushTagChanged is raised when a value has changed.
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

  // Compares the tags that the notification service has stored with the current values, and returns what has
  // to be changed there.
  static Changes OnTagsRecieved(const Tags& tags);
};

}  // namespace game
