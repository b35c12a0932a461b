// Stores the game server's version, its highest level, and the oldest version of the game that it supports.
#pragma once

#include <string>

#include "engine/per_run.h"

namespace wire {
struct GetInfoResponseMessage;
}

namespace game {

// Values from the server's latest GetInfoResponseMessage. They are kept when the account changes.
class ServerInfoDataHelper : public engine::RunService<ServerInfoDataHelper> {
 public:
  ServerInfoDataHelper();

  int MaxLevel = 0;              // highest level that the server knows; 0 before its first response
  std::string ServerVersion;     // empty before the first response, like ClientMinVersion
  std::string ClientMinVersion;  // older clients have to be updated

  // Updates the fields from the server's response, and stores them.
  void UpdateServerInfo(const wire::GetInfoResponseMessage& reply);
};

}  // namespace game
