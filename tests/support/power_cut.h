// Simulates a power cut, after which everything that wasn't synced to the disk is lost.
#pragma once

#include <filesystem>

namespace support {

// Records the content of each file whenever it is synced. After a power cut, only this content would be left.
class PowerCut {
 public:
  PowerCut();
  ~PowerCut();
  PowerCut(const PowerCut&) = delete;
  PowerCut& operator=(const PowerCut&) = delete;

  // Makes the next sync fail.
  void FailNextSync();
  // Returns the total number of times that files or folders have been synced to the disk.
  int SyncCount() const;
  // Copies the files of `folder` to `other`, with the content that they would have after a power cut at this
  // moment.
  void CopySyncedFiles(const std::filesystem::path& folder, const std::filesystem::path& other) const;
};

}  // namespace support
