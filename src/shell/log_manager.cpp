#include "shell/log_manager.h"

#include <chrono>
#include <memory>
#include <mutex>

#include "engine/log.h"
#include "engine/routine.h"
#include "shell/task.h"
#include "shell/threaded_logger.h"

namespace game {
namespace {

constexpr size_t MaxTextLength = 7500;
constexpr std::string_view firstLines[] = {"", "**************************************************",
                                           "***********   LOG MANAGER IS INITED   ************",
                                           "**************************************************", ""};

std::mutex Locker;
std::unique_ptr<ThreadedLogger> _logger;

// Returns the logger, which is created on first use, or null if there is no log file. It may only be used
// while the lock is held.
ThreadedLogger* Logger() {
  if (!LogManager::Enabled) return nullptr;
  if (!_logger) {
    _logger = std::make_unique<ThreadedLogger>();
    for (std::string_view line : firstLines) _logger->Log(LogTags::LogManager, line, LogType::Log);
  }
  return _logger.get();
}

// Truncates a string without splitting a UTF-8 character.
void TruncateText(std::string& text) {
  if (text.size() <= MaxTextLength) return;
  size_t end = MaxTextLength;
  while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
  text.resize(end);
}

void HandleEngineLog(engine::LogLevel level, std::string_view tag, std::string_view text) {
  if (level == engine::LogLevel::Debug) return;
  engine::LogToConsole(tag, text);
  if (ThreadedLogger::IsWritingThread()) return;
  std::scoped_lock lock(Locker);
  const auto known = FindLogTag(tag);
  const std::string line = known ? std::string(text) : std::string(tag).append(": ").append(text);
  const LogType type = level == engine::LogLevel::Warning ? LogType::Warning : LogType::Error;
  if (ThreadedLogger* logger = Logger()) logger->Log(known.value_or(LogTags::LogManager), line, type);
}

engine::Routine ReportWhenZipped(std::shared_future<bool> zipped, std::string path,
                                 LogManager::CompressComplete callback) {
  co_await engine::Until(
      [zipped] { return zipped.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  callback(zipped.get(), path);
}

}  // namespace

void LogManager::Write(LogType type, LogTags tag, std::string text) {
  if (!Enabled) return engine::LogToConsole(Name(tag), text);
  TruncateText(text);
  std::scoped_lock lock(Locker);
  if (ThreadedLogger* logger = Logger()) logger->Log(tag, text, type);
}

void LogManager::EnableNativeLogs() {
#ifdef BRISKLET_LOG
  Enabled = true;
#endif
  engine::SetLogSink(HandleEngineLog);
}

void LogManager::SetAutoSaveInterval(int milliseconds) {
  std::scoped_lock lock(Locker);
  if (ThreadedLogger* logger = Logger()) logger->SetAutoSaveInterval(milliseconds);
}

void LogManager::CompressAsync(CompressComplete callback) {
  std::shared_future<bool> zipped;
  std::string path;
  {  // the lock must be free when the callback runs, because the callback may log
    std::scoped_lock lock(Locker);
    if (ThreadedLogger* logger = Logger()) {
      zipped = logger->Compress();
      path = logger->CompressedFile();
    }
  }
  const bool hasLog = zipped.valid();
  if (!hasLog) return callback(false, "");
  StartTask(ReportWhenZipped(zipped, path, std::move(callback)), LifeTime::App);
}

void LogManager::Quit() {
  std::scoped_lock lock(Locker);
  Enabled = false;
  _logger.reset();
}

void LogManager::Reset() {
  std::scoped_lock lock(Locker);
  Enabled = false;
  if (_logger) _logger->DeleteLogFile();
  _logger.reset();
}

}  // namespace game
