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

  // Returns how often files were synced.
  int SyncCount() const;
  // Writes the files of `folder` to `other` as they would be after a power cut now.
  void CopySyncedFiles(const std::filesystem::path& folder, const std::filesystem::path& other) const;
};

}  // namespace support
