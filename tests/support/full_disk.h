// Simulates a full disk for databases.
#pragma once

namespace support {

// Simulates a full disk: while IsFull is set, databases can't write, but they can still read. The object has
// to be created before the database is opened.
class FullDisk {
 public:
  FullDisk();
  ~FullDisk();
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

  static inline bool IsFull = false;
};

}  // namespace support
