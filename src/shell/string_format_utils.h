// Formats remaining times for countdowns.
#pragma once

#include <string>

namespace game {

struct StringFormatUtils {
  // Formats a duration in seconds as minutes and seconds, such as "01:05". For an hour or more, or with
  // `forceShowHours`, the hours come first: "01:00:05". Zero is always "00:00".
  static std::string FormatSeconds(int time, bool forceShowHours = false);
  // Returns the remaining time in its two largest units, in the player's language: "1d 2h". `withLeftText`:
  // returns "1d 2h left" instead, unless that is too long or less than an hour remains.
  static std::string FormatTimeLeftString(int seconds, bool withLeftText = false);
};

}  // namespace game
