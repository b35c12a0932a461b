// Whole letters: emoji, and words whose letters join or run to the left. Typefaces can only draw them as a
// whole, so each counts as one letter, with a number of its own beyond all of Unicode.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

enum class Script : uint8_t { Arabic, Hebrew, Devanagari, Thai, Emoji };

struct WholeLetter {
  engine::Script Script;
  std::string Text;  // in UTF-8
};

inline constexpr char32_t FirstWholeLetter = 0x110000;

// Returns the letter at the byte `at`, and moves `at` to the next one. Unlike NextCode, it returns whole
// letters in one piece.
char32_t NextLetter(std::string_view text, size_t& at);
// Returns the script and text of a whole letter. Its number is valid until the program ends.
const WholeLetter& FindWhole(char32_t letter);
// Whether the next letter of the text is placed to the left of this one.
bool RunsToTheLeft(char32_t letter);

}  // namespace engine
