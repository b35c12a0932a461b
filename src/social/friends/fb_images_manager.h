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
  // Downloads a friend's picture and crops it to a circle. `path`: its URL, or empty for the default one.
  // Calls `onDone` at once if the picture already exists. On success, FacebookImageUtils can read the
  // picture. Tries up to three times.
  using Callback = std::function<void(bool success)>;
  static void DownloadUserImage(const std::string& facebookId, const std::string& path, bool isTempImage,
                                Callback onDone);
  // Cancels all downloads in progress, without calling `onDone`.
  static void AbortDownloads();

 private:
  struct Item {
    std::string Address;
    bool IsTempImage = false;
    std::vector<Callback> Callbacks{};
  };

  static engine::Routine Download(std::string facebookId);
  static engine::Routine CropQueuedImages();
  static void Finish(const std::string& facebookId, bool success);

  static inline engine::PerRun<std::map<std::string, Item>> _items;  // by Facebook id
  // Friends whose pictures have been downloaded, but not cropped yet.
  static inline engine::PerRun<std::deque<std::string>> _cropQueue;
  static inline engine::PerRun<bool> _isCropping{false};
};

}  // namespace game
