// Simulates a power cut, which loses everything that wasn't synced to the disk.
#pragma once

#include <filesystem>

namespace support {

// Records the content that each file had when it was last synced. A power cut loses all later changes.
class PowerCut {
 public:
  PowerCut();
  ~PowerCut();
  PowerCut(const PowerCut&) = delete;
  PowerCut& operator=(const PowerCut&) = delete;

  // Returns the total number of times that files or folders have been synced to the disk.
  int SyncCount() const;
  // Copies the files of `folder` to `other`, with the content that they would have after a power cut at this
  // moment.
  void CopySyncedFiles(const std::filesystem::path& folder, const std::filesystem::path& other) const;
};

}  // namespace support
