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

}  // namespace

std::string StringFormatUtils::FormatSeconds(int time, bool forceShowHours) {
  if (time == 0) return "00:00";
  const int rest = time % 3600;
  if (forceShowHours || std::abs(time) >= 3600)
    return engine::Format("{0:00}:{1:00}:{2:00}", time / 3600, rest / 60, rest % 60);
  return engine::Format("{0:00}:{1:00}", rest / 60, rest % 60);
}

std::string StringFormatUtils::FormatTimeLeftString(int seconds, bool withLeftText) {
  struct Unit {
    const char* Name;
    int Seconds;
  };
  constexpr Unit units[] = {{"daysStr", 86400}, {"hoursStr", 3600}, {"minutesStr", 60}, {"secondsStr", 1}};
  const Unit* unit = std::find_if(units, units + 3, [&](const Unit& u) { return seconds >= u.Seconds; });
  std::string text = engine::ToText(seconds / unit->Seconds) + engine::Term(unit->Name);
  const int rest = unit->Seconds > 1 ? seconds % unit->Seconds / unit[1].Seconds : 0;
  // Always shows the seconds after the minutes, even if they are 0, so that the width of a countdown doesn't
  // jump.
  const bool pair = rest > 0 || unit->Seconds == 60;
  if (pair) text += engine::Format(" {0}{1}", rest, engine::Term(unit[1].Name));
  if (withLeftText && seconds >= 3600 && (!pair || CountCharacters(text) <= 5))
    text = engine::Format(engine::Term("timeLeft"), text);
  return text;
}

}  // namespace game
