// Letters of a text in UTF-8.
#pragma once

#include <string_view>

namespace engine {

// What stands for bytes that are no letter.
inline constexpr char32_t NotALetter = 0xFFFD;

// The letter that begins at a byte, which moves on to the next one. Broken bytes read as one NotALetter each.
char32_t NextCode(std::string_view text, size_t& at);

}  // namespace engine
