// The game's log, used by all parts of the game:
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

// The game's log, which any thread may use. Text without format arguments is logged unchanged, including
// braces. The log file can be sent to support, so no line may identify other players or quote them.
class LogManager {
 public:
  // Whether lines go to the log file. If not, errors go to the console, and all other lines are dropped.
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

  // Starts the log file if the game is built with BRISKLET_LOG. Warnings and errors of the engine go there,
  // too. Has to be called first when the program starts.
  static void EnableNativeLogs();
  // Sets the maximum time until a line is written. Values below 1 are ignored.
  static void SetAutoSaveInterval(int milliseconds);
  // Zips the log files in the background. Then reports on the main thread whether this has worked, and the
  // path of the archive.
  using CompressComplete = std::function<void(bool zipped, std::string path)>;
  static void CompressAsync(CompressComplete callback);
  // Writes the pending lines and closes the file, which isn't used again in this run.
  static void Quit();
  // Closes the log like Quit(), but also deletes the log files.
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
