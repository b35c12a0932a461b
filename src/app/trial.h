// Playing against other servers, as another player.
#pragma once

#include <filesystem>

#include "engine/value.h"

namespace game {

// A file that is laid over addresses.json and keys.json for one run. All its members may be missing:
//   {
//     "addresses": { "GameServer": "http://127.0.0.1:8470/" },
//     "keys": { "ABTests": "0123456789abcdef0123456789abcdef" },
//     "account": { "id": 1003, "token": "key-1003" },     // at the game server and in teams
//     "installed": "Non-organic",                         // as the attribution service tells it
//     "adverts": true,                                    // there are some, each over after 2 seconds
//     "facebook": { "id": "9011", "token": "token 9011" },  // who signs in there without being asked
//     "store": true,                                      // a simulated one: every purchase succeeds
//     "certificates": "certificate.pem",                  // beside this file, in place of the system's
//     "levels": true                                      // begins where developers try out levels
//   }
class Trial {
 public:
  // Throws when the file is missing or holds anything else.
  explicit Trial(const std::filesystem::path& file);

  // Empty for the system's.
  std::filesystem::path Certificates;
  // Where this trial keeps the player's data, so that it never touches the real ones: beside the file.
  std::filesystem::path DataFolder;
  // Sets all that the file names. The player's data are open, and nothing has asked for an address yet.
  void Begin() const;

 private:
  engine::Value _file;
};

}  // namespace game
