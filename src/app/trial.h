// Runs the game with other servers or as another player, for testing.
#pragma once

#include <filesystem>

#include "engine/value.h"

namespace game {

// JSON file that overrides addresses.json and keys.json for one run. All its entries are optional:
//   {
//     "addresses": { "GameServer": "http://127.0.0.1:8470/" },  // other machines need https
//     "keys": { "ABTests": "0123456789abcdef0123456789abcdef" },
//     "account": { "id": 1003, "token": "key-1003" },     // on the game server and in teams
//     "installed": "Non-organic",                         // result of the attribution service
//     "adverts": true,                                    // simulated adverts, which end after 2 seconds
//     "facebook": { "id": "9011", "token": "token 9011" },  // signs in without a dialog
//     "store": true,  // simulated store: every purchase succeeds; ignored with --data
//     "certificates": "certificate.pem",                  // beside this file; replaces the system's file
//     "levels": true                                      // starts with the scene for testing levels
//   }
class Trial {
 public:
  // Throws if the file is missing or invalid.
  explicit Trial(const std::filesystem::path& file);

  // File with certificates; empty to use the system's.
  std::filesystem::path Certificates;
  // Folder for the player's data, unless --data selects another one. It is beside the trial's file, so that
  // the trial doesn't touch the real data.
  std::filesystem::path DataFolder;
  // Applies the file's settings. Has to be called after the player's data has been opened and before the
  // first request to a server.
  void Apply() const;

 private:
  engine::Value _file;
};

}  // namespace game
