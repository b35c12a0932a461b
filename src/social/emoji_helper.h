// Replaces emoji that are newer than the fonts with similar ones.
#pragma once

#include <string>
#include <string_view>

namespace game {

struct EmojiHelper {
  // Reads assets/words/emoji.txt. Each line contains the code points of an emoji in hexadecimal, joined by
  // "-", then ":" and the decimal code point of the character to show instead. Variation selectors (FE0F) are
  // ignored.
  static void LoadEmojiLib();
  // Returns whether assets/words/emoji.txt contains this emoji.
  static bool IsEmoji(std::string_view character);
  // Returns the text with each emoji that is listed in assets/words/emoji.txt replaced by its substitute.
  static std::string ParseEmojis(std::string_view text);
};

}  // namespace game
