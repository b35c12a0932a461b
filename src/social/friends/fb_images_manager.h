// Fetches the pictures of the player's friends.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/per_run.h"
#include "engine/routine.h"

namespace game {

class FBImagesManager {
 public:
  // Fetches a friend's picture, from that address or from the usual one, and makes it round. `done` hears
  // whether FacebookImageUtils has it now: at once when it is there already. One that doesn't come is asked
  // for three times.
  using Done = std::function<void(bool success)>;
  static void DownloadUserImage(const std::string& facebookId, const std::string& path, bool isTempImage,
                                Done done);
  // Gives up those that are under way; nobody hears of them any more.
  static void AbortDownloads();

 private:
  struct Item {
    std::string Address;
    bool IsTempImage = false;
    std::vector<Done> Waiting{};
  };

  static engine::Routine Download(std::string facebookId);
  static engine::Routine CutOneAfterTheOther();
  static void End(const std::string& facebookId, bool success);

  static inline engine::PerRun<std::map<std::string, Item>> _items;
  // Those that have arrived and wait to be made round, by id.
  static inline engine::PerRun<std::deque<std::string>> _arrived;
  static inline engine::PerRun<bool> _isProcessing{false};
};

}  // namespace game
