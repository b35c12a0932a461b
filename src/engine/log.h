// Log of the engine. The game has a log of its own, which also receives these lines.
#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class LogLevel : unsigned char { Debug, Warning, Error };

// Logs one line. `tag`: the source of the line, such as "Mixer". Any thread may call this.
void Log(LogLevel level, std::string_view tag, std::string_view text);

// Function that receives all lines of the log; called on the thread that logs. Without one, warnings and
// errors are written to standard error.
using LogSink = std::function<void(LogLevel level, std::string_view tag, std::string_view text)>;
void SetLogSink(LogSink sink);

// Writes the line "tag:text" to standard error.
void LogToConsole(std::string_view tag, std::string_view text);

}  // namespace engine
