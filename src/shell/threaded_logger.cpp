#include "shell/threaded_logger.h"

#include <chrono>

#include "engine/clock.h"
#include "engine/format.h"

namespace game {
namespace {

thread_local bool isWritingThread = false;

constexpr std::string_view typeNames[] = {"Log", "Warning", "Exception", "Error"};

std::string TimeStamp() {
  using namespace std::chrono;
  const sys_time<milliseconds> now{milliseconds(engine::Clock::Current().UtcMilliseconds())};
  const auto day = floor<days>(now);
  const year_month_day date{day};
  const hh_mm_ss time{now - day};
  return engine::Format("{0:00}-{1:00}-{2:0000} | {3:00}:{4:00}:{5:00}.{6:000}", unsigned(date.day()),
                        unsigned(date.month()), int(date.year()), time.hours().count(),
                        time.minutes().count(), time.seconds().count(), time.subseconds().count());
}

}  // namespace

ThreadedLogger::ThreadedLogger() : _writer(engine::Files::Current()), _writeThread([this] { Run(); }) {}

ThreadedLogger::~ThreadedLogger() {
  Terminate();
  if (_compressing.valid()) _compressing.wait();
}

bool ThreadedLogger::IsWritingThread() { return isWritingThread; }

void ThreadedLogger::Log(LogTags tag, std::string_view message, LogType level) {
  const std::string_view type = typeNames[size_t(level)];
  std::string line = engine::Format("{0} | {1} | {2}:{3}", TimeStamp(), type, Name(tag), message);
  std::scoped_lock lock(_lock);
  _currentMessages.push_back(std::move(line));
  if (_currentMessages.size() >= _maxEntryCount) _wake.notify_one();
}

void ThreadedLogger::SetAutoSaveInterval(int milliseconds) {
  std::scoped_lock lock(_lock);
  if (milliseconds >= 1) _autoSaveMilliseconds = milliseconds;
}

void ThreadedLogger::Run() {
  isWritingThread = true;
  std::unique_lock lock(_lock);
  while (_isRunning || !_currentMessages.empty()) {
    if (_isRunning) {
      const std::chrono::milliseconds wait(_autoSaveMilliseconds);
      _wake.wait_for(lock, wait, [&] { return !_isRunning || _currentMessages.size() >= _maxEntryCount; });
    }
    const std::vector<std::string> messagesBeingWritten = std::exchange(_currentMessages, {});
    lock.unlock();
    for (const std::string& line : messagesBeingWritten) _writer.Write(line);
    lock.lock();
  }
}

std::shared_future<bool> ThreadedLogger::Compress() {
  _compressing = std::async(std::launch::async, [this] {
    isWritingThread = true;
    return _writer.Compress();
  });
  return _compressing;
}

void ThreadedLogger::Terminate() {
  {
    std::scoped_lock lock(_lock);
    _isRunning = false;
  }
  _wake.notify_one();
  if (_writeThread.joinable()) _writeThread.join();
}

void ThreadedLogger::DeleteLogFile() {
  Terminate();
  _writer.Delete();
}

}  // namespace game
