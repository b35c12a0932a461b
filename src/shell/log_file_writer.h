// The log files on the disk.
#pragma once

#include <mutex>
#include <string_view>

#include "engine/files.h"

namespace game {

// Appends lines to "lumo.log". When that has 2 MiB, it becomes the archive in the folder "temp", in place of
// the one before. Any thread may call it.
class LogFileWriter {
 public:
  static constexpr uint64_t MaxFileSizeInByte = 2 * 1024 * 1024;

  explicit LogFileWriter(engine::Files& files);

  void Write(std::string_view line);
  // Puts a copy of the log beside the archive and zips both. Blocks until it is done.
  bool Compress();
  void Delete();

  const engine::Files::Path& CompressedFile() const { return _compressedFile; }

 private:
  engine::Files& _files;
  const engine::Files::Path _logFile, _folderPath, _loggedFile, _archivedFile, _compressedFile;
  std::mutex _lock;
};

}  // namespace game
