// Writes the log to the disk in the background.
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

// Writes log lines on a separate thread, every second or as soon as 100 lines are pending.
class ThreadedLogger {
 public:
  ThreadedLogger();
  // Writes the pending lines.
  ~ThreadedLogger();

  void Log(LogTags tag, std::string_view message, LogType level);
  void SetAutoSaveInterval(int milliseconds);
  // Zips the log files on another thread. The future's value is true if this has succeeded.
  std::shared_future<bool> Compress();
  std::string CompressedFile() const { return _writer.CompressedFile().string(); }
  // Stops the writing thread, then deletes the log files.
  void DeleteLogFile();

  // Whether the calling thread is writing a log. Errors on that thread can't be logged.
  static bool IsWritingThread();

 private:
  void Run();
  void Terminate();

  static constexpr size_t _maxEntryCount = 100;
  LogFileWriter _writer;
  std::mutex _lock;
  std::condition_variable _wake;
  std::vector<std::string> _currentMessages;
  int _autoSaveMilliseconds = 1000;
  bool _isRunning = true;
  std::shared_future<bool> _compressing;
  std::thread _writeThread;
};

}  // namespace game
