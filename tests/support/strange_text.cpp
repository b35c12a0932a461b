#include "support/strange_text.h"

#include <iterator>
#include <string_view>

#include "engine/utf8.h"

namespace support {
namespace {

constexpr std::string_view pieces[] = {
    "Zoë", " ", "  ", "\n", "<size=900%>", "</color>", "{0}", "%s", "\\", "\"", "'; --", "\\u0000", "shit",
    "a5shole", "(a+)+$", "[^", "{1,999}", "(?R)", "مرحبا", "ﷺ", "٤٢", "שלום", "नमस्ते", "สวัสดี", "おはよう",
    "消消乐", "한국", "👨‍👩‍👧", "👍🏽", "🇩🇪", "🇩", "1️⃣", "❤️", "\u200D", "\u0301", "\u064B",
    "\u093E", "\u0E33", "\u202E", "\u200B", "\uFFFD", "\uFEFF", "\U000E0001", "\U0010FFFF",
    // Invalid UTF-8: half of a surrogate pair, overlong characters, code points that don't exist, and
    // characters that are cut off.
    "\xED\xA0\xBD", "\xE0\x81\x81", "\xC0\x80", "\xF4\xA3\xA3\xA3", "\xF7\xBF\xBF\xBF", "\xF0\x9F\x98",
    "\xD9"};

}  // namespace

std::string StrangeText(std::mt19937& random, int maxPieces) {
  const auto below = [&](size_t end) { return random() % end; };
  std::string text;
  for (size_t left = below(size_t(maxPieces) + 1); left > 0; --left) {
    const std::string_view piece = pieces[below(std::size(pieces))];
    switch (below(8)) {
      case 0:
        text += char(below(256));
        break;
      case 1:
        engine::AppendCodePoint(text, char32_t(below(below(2) ? 0x3000 : 0x200000)));
        break;
      case 2:
        for (size_t times = below(40); times > 0; --times) text += piece;
        break;
      default:
        text += piece;
    }
  }
  if (!text.empty() && below(2)) text[below(text.size())] ^= char(1 << below(8));
  return text;
}

}  // namespace support
