// Emoji, and words whose letters join or run to the left: typefaces draw them only as a whole. In a text each
// is one letter, with a number of its own above all of Unicode.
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

// The letter that begins at a byte, which moves on to the next one: like NextCode, but wholes in one piece.
char32_t NextLetter(std::string_view text, size_t& at);
// What such a number stands for, for the whole run of the program.
const WholeLetter& FindWhole(char32_t letter);
// Whether what follows in the text stands to the left of it.
bool RunsToTheLeft(char32_t letter);

}  // namespace engine
