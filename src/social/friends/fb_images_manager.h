// Downloads the pictures of the player's friends.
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
  // Downloads a friend's picture and makes it round. `path`: its URL, or empty for the default one. Calls
  // `done` at once if the picture already exists. On success, FacebookImageUtils can read the picture. Tries
  // up to three times.
  using Done = std::function<void(bool success)>;
  static void DownloadUserImage(const std::string& facebookId, const std::string& path, bool isTempImage,
                                Done done);
  // Cancels all downloads in progress, without calling `done`.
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
  // Ids of downloaded pictures that still have to be made round.
  static inline engine::PerRun<std::deque<std::string>> _arrived;
  static inline engine::PerRun<bool> _isProcessing{false};
};

}  // namespace game
