// What the game server last said about itself.
#pragma once

#include <string>

#include "engine/per_run.h"

namespace wire {
struct GetInfoResponseMessage;
}

namespace game {

// Kept between runs, and when the account changes.
class ServerInfoDataHelper : public engine::RunService<ServerInfoDataHelper> {
 public:
  ServerInfoDataHelper();

  int MaxLevel = 0;              // the highest level that the server knows; 0 before it ever answered
  std::string ServerVersion;     // empty before it ever answered, like the next one
  std::string ClientMinVersion;  // older clients have to be updated

  // Takes over and stores what the server says.
  void UpdateServerInfo(const wire::GetInfoResponseMessage& reply);
};

}  // namespace game
