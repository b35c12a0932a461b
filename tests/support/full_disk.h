// A disk without room for databases.
#pragma once

namespace support {

// While it lives, what databases write fails as on a full disk, and what is stored can still be read. It has
// to be made before the file is opened; IsFull switches the lack of room on and off.
class FullDisk {
 public:
  FullDisk();
  ~FullDisk();
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

  static inline bool IsFull = false;
};

}  // namespace support
