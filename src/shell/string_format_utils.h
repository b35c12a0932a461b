// How long something still takes, in words.
#pragma once

#include <string>

namespace game {

struct StringFormatUtils {
  // "01:05", from one hour on (or when told) "01:00:05". No time at all is always "00:00".
  static std::string FormatSeconds(int time, bool forceShowHours = false);
  // The two largest units in the player's language, "1d 2h"; with the word for "left" behind it where there
  // is room for it. Below one hour that word is always left out.
  static std::string FormatTimeLeftString(int seconds, bool withLeftText = false);
};

}  // namespace game
