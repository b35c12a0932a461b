#include "shell/string_format_utils.h"

#include <algorithm>
#include <cstdlib>

#include "engine/format.h"
#include "engine/texts.h"
#include "engine/utf8.h"

namespace game {
namespace {

int CountCharacters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); ++count) engine::NextCodePoint(text, at);
  return count;
}

std::string FormatUnit(int count, const char* unitTerm) {
  return engine::ToText(count) + engine::Term(unitTerm);
}

}  // namespace

std::string StringFormatUtils::FormatSeconds(int time, bool forceShowHours) {
  if (time == 0) return "00:00";
  const int rest = time % 3600;
  if (forceShowHours || std::abs(time) >= 3600)
    return engine::Format("{0:00}:{1:00}:{2:00}", time / 3600, rest / 60, rest % 60);
  return engine::Format("{0:00}:{1:00}", rest / 60, rest % 60);
}

std::string StringFormatUtils::FormatTimeLeftString(int seconds, bool withLeftText) {
  constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
  if (seconds < minute) return FormatUnit(seconds, "secondsStr");
  // Always shows the seconds after the minutes, even if they are 0, so that the width of a countdown doesn't
  // jump.
  if (seconds < hour)
    return FormatUnit(seconds / minute, "minutesStr") + " " + FormatUnit(seconds % minute, "secondsStr");

  const bool hasDays = seconds >= day;
  std::string text = hasDays ? FormatUnit(seconds / day, "daysStr") : FormatUnit(seconds / hour, "hoursStr");
  const int rest = hasDays ? seconds % day / hour : seconds % hour / minute;
  if (rest > 0) text += " " + FormatUnit(rest, hasDays ? "hoursStr" : "minutesStr");
  constexpr int maxCharacters = 5;  // if two units are longer, there is no room for "left"
  if (withLeftText && (rest == 0 || CountCharacters(text) <= maxCharacters))
    text = engine::Format(engine::Term("timeLeft"), text);
  return text;
}

}  // namespace game
