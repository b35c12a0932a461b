// Writes log files, and zips them.
#pragma once

#include <mutex>
#include <string_view>

#include "engine/files.h"

namespace game {

// Appends lines to "lumo.log". Once that file has reached 2 MiB, it becomes the archive in the folder "temp"
// and replaces the previous archive. Thread-safe.
class LogFileWriter {
 public:
  static constexpr uint64_t MaxFileSizeInByte = 2 * 1024 * 1024;

  explicit LogFileWriter(engine::Files& files);

  void Write(std::string_view line);
  // Zips the current log, together with the archived one if it exists. Blocks until this is done.
  bool Compress();
  void Delete();

  const engine::Files::Path& CompressedFile() const { return _compressedFile; }

 private:
  engine::Files& _files;
  const engine::Files::Path _logFile, _folderPath, _loggedFile, _archivedFile, _compressedFile;
  std::mutex _lock;
};

}  // namespace game
