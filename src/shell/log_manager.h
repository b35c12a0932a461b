// The game's log: every part reports through it.
//   LogManager::Debug(LogTags::Level, "Level {0} starts with {1} moves", no, moves);
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/format.h"
#include "engine/per_run.h"
#include "shell/log_tags.h"

namespace game {

enum class LogType { Log, Warning, Exception, Error };

// Any thread may log. Without arguments, the text is taken as it stands, braces included. The file can go to
// the support: no line names another player or holds his words.
class LogManager {
 public:
  // Whether lines go to the log file. While off, errors go to the console and the rest nowhere.
  static inline engine::PerRun<bool> Enabled{false};

  template <class... Args>
  static void Debug(LogTags tag, std::string_view format, const Args&... args) {
    if (Enabled) Write(LogType::Log, tag, FormatMessage(format, args...));
  }
  template <class... Args>
  static void Warning(LogTags tag, std::string_view format, const Args&... args) {
    if (Enabled) Write(LogType::Warning, tag, FormatMessage(format, args...));
  }
  template <class... Args>
  static void Error(LogTags tag, std::string_view format, const Args&... args) {
    Write(LogType::Error, tag, FormatMessage(format, args...));
  }

  // Begins the log file if the game is built with BRISKLET_LOG. What the engine reports goes there, too.
  // Called first thing at the start.
  static void EnableNativeLogs();
  // How long a line may wait until it is written; below 1 nothing changes.
  static void SetAutoSaveInterval(int milliseconds);
  // Zips the log files beside the game's work and then reports, on the main thread: whether it worked, and
  // the path of the archive.
  using CompressComplete = std::function<void(bool zipped, std::string path)>;
  static void CompressAsync(CompressComplete callback);
  // Writes what is waiting and closes the file; nothing goes there any more in this run.
  static void Quit();
  // The same, and deletes the log files.
  static void Reset();

  template <class... Args>
  static std::string FormatMessage(std::string_view format, const Args&... args) {
    if constexpr (sizeof...(Args) == 0)
      return std::string(format);
    else
      return engine::Format(format, args...);
  }

 private:
  static void Write(LogType type, LogTags tag, std::string text);
};

}  // namespace game
