// Emoji in what players write.
#pragma once

#include <string>
#include <string_view>

namespace game {

// The typefaces draw emoji. Those that are younger than the typefaces are shown by a similar one.
struct EmojiHelper {
  // Reads assets/words/emoji.txt. A line is the parts of an emoji, in hexadecimal and joined by "-", a ":",
  // and the decimal number of the character that is shown for it. The form of a sign (FE0F) is left out.
  static void LoadEmojiLib();
  // Whether it is one of that table.
  static bool IsEmoji(std::string_view character);
  // The text as it can be shown.
  static std::string ParseEmojis(std::string_view text);
};

}  // namespace game
