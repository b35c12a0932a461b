// Where the engine says what goes wrong. The game logs through its own facade, which takes these lines too.
#pragma once

#include <functional>
#include <string_view>

namespace engine {

enum class LogLevel : unsigned char { Debug, Warning, Error };

// Reports one line; `tag` names the part that speaks. Any thread may call it.
void Log(LogLevel level, std::string_view tag, std::string_view text);

// Who takes the lines. Without a sink, warnings and errors go to the standard error output.
using LogSink = std::function<void(LogLevel level, std::string_view tag, std::string_view text)>;
void SetLogSink(LogSink sink);

// Writes one line "tag:text" to the standard error output.
void LogToConsole(std::string_view tag, std::string_view text);

}  // namespace engine
