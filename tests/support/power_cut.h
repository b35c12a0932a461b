// What a power cut leaves of files.
#pragma once

#include <filesystem>

namespace support {

// While it lives, it knows what has safely reached the disk: each file as it was when somebody waited for it
// last. Nothing else has.
class PowerCut {
 public:
  PowerCut();
  ~PowerCut();
  PowerCut(const PowerCut&) = delete;
  PowerCut& operator=(const PowerCut&) = delete;

  // How often somebody has waited.
  int Waits() const;
  // Makes in the other folder what a power cut would leave of the files in this one now.
  void Leave(const std::filesystem::path& folder, const std::filesystem::path& other) const;
};

}  // namespace support
