#include "engine/log.h"

#include <cstdio>
#include <mutex>
#include <string>

namespace engine {
namespace {
std::mutex sinkMutex;
LogSink& Sink() {
  static auto* sink = new LogSink;
  return *sink;
}
}  // namespace

void Log(LogLevel level, std::string_view tag, std::string_view text) {
  std::unique_lock lock(sinkMutex);
  const LogSink sink = Sink();  // a copy: the sink may log, or be replaced in the meantime
  lock.unlock();
  if (sink) return sink(level, tag, text);
  if (level != LogLevel::Debug) LogToConsole(tag, text);
}

void SetLogSink(LogSink sink) {
  std::scoped_lock lock(sinkMutex);
  Sink() = std::move(sink);
}

void LogToConsole(std::string_view tag, std::string_view text) {
  const std::string line = std::string(tag).append(1, ':').append(text).append(1, '\n');
  std::fwrite(line.data(), 1, line.size(), stderr);
}

}  // namespace engine
