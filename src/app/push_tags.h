// Tags that describe the player, so that push notifications can be sent to certain players only. No
// notification service is connected yet. UserIdHelper::PushTagChanged is raised when a tag has changed.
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

  // Returns the changes that bring the notification service up to date. `tags`: the tags that the service has
  // stored.
  static Changes OnTagsRecieved(const Tags& tags);
};

}  // namespace game
