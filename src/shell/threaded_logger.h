// Lines of the log on their way to the disk.
#pragma once

#include <condition_variable>
#include <future>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "shell/log_file_writer.h"
#include "shell/log_manager.h"

namespace game {

// Callers only build their line; a thread of its own writes them, every second or when 100 are waiting.
class ThreadedLogger {
 public:
  ThreadedLogger();
  // Writes what is waiting.
  ~ThreadedLogger();

  void Log(LogTags tag, std::string_view message, LogType level);
  void SetAutoSaveInterval(int milliseconds);
  // Zips the log files on another thread; the future tells whether it worked.
  std::shared_future<bool> Compress();
  std::string CompressedFile() const { return _writer.CompressedFile().string(); }
  // Ends the writing, then deletes the files.
  void DeleteLogFile();

  // Whether the calling thread is writing a log: what goes wrong there can't be logged.
  static bool Writing();

 private:
  void Run();
  void Terminate();

  static constexpr size_t _maxEntryCount = 100;
  LogFileWriter _writer;
  std::mutex _lock;
  std::condition_variable _wake;
  std::vector<std::string> _currentMessages;
  int _autoSaveInterval = 1000;
  bool _isRunning = true;
  std::shared_future<bool> _compressing;
  std::thread _writeThread;
};

}  // namespace game
