// Text clusters: emoji, Thai letters with their marks, and words whose letters join or run from right to
// left. They can only be drawn as a whole, so each cluster counts as a single letter, with a code of its own
// beyond the range of Unicode.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

enum class Script : uint8_t { Arabic, Hebrew, Devanagari, Thai, Emoji };

struct TextCluster {
  engine::Script Script;
  std::string Text;  // in UTF-8
};

inline constexpr char32_t FirstClusterCode = 0x110000;

// Returns the code of the letter or text cluster that begins at the byte `at`, and moves `at` past it.
char32_t NextLetter(std::string_view text, size_t& at);
// Returns the text cluster for a code from NextLetter. The code must be at least FirstClusterCode, and stays
// valid until the program ends.
const TextCluster& GetTextCluster(char32_t letter);

}  // namespace engine
