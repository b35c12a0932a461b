#include "shell/log_file_writer.h"

#include <string>
#include <vector>

#include "engine/archive.h"

namespace game {

LogFileWriter::LogFileWriter(engine::Files& files)
    : _files(files),
      _logFile(files.DataFolder() / "lumo.log"),
      _folderPath(files.DataFolder() / "temp"),
      _loggedFile(_folderPath / "lumo-logged.log"),
      _archivedFile(_folderPath / "lumo-archived.log"),
      _compressedFile(files.DataFolder() / "lumo.zip") {}

void LogFileWriter::Write(std::string_view line) {
  std::scoped_lock lock(_lock);
  // Archives the log once it is too large. If this fails, the log keeps growing.
  if (_files.Size(_logFile).value_or(0) >= MaxFileSizeInByte) _files.Move(_logFile, _archivedFile);
  _files.Append(_logFile, std::string(line) + '\n');
}

bool LogFileWriter::Compress() {
  std::scoped_lock lock(_lock);
  if (!_files.Write(_loggedFile, _files.Read(_logFile).value_or(""))) return false;
  std::vector<engine::Files::Path> logs{_loggedFile};
  if (_files.Exists(_archivedFile)) logs.push_back(_archivedFile);
  return engine::Zip(logs, _compressedFile);
}

void LogFileWriter::Delete() {
  std::scoped_lock lock(_lock);
  _files.Remove(_logFile);
  _files.Remove(_folderPath);
  _files.Remove(_compressedFile);
}

}  // namespace game
