// Decodes and splits text in UTF-8.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Code point that stands for invalid bytes.
inline constexpr char32_t ReplacementCharacter = 0xFFFD;

// Returns the code point at the byte `at`, and moves `at` to the next one. An invalid sequence of bytes reads
// as one ReplacementCharacter.
char32_t NextCodePoint(std::string_view text, size_t& at);
void AppendCodePoint(std::string& text, char32_t code);

// Returns the text in lower case.
std::string LowerCaseUtf8(std::string_view text);
// Returns a key for sorting texts by alphabet. Capital letters count as small ones. Letters with accents
// follow those without: "Can", "Cem", "Çağla", "Deniz".
std::string SortKey(std::string_view text);

// Returns the text without invalid bytes. Line breaks and other control characters become spaces.
std::string ToSingleLine(std::string_view text);

// Whether the code point is invisible on its own, such as a combining mark, a joiner or a mark for the text
// direction.
bool IsInvisible(char32_t code);
// Returns the end of the character that begins at the byte `at`. A letter with its accents, a flag or an
// emoji of a whole family is a single character. Characters of more than 16 code points are split.
size_t CharacterEnd(std::string_view text, size_t at);
// Returns the beginning of the text: as many whole characters as fit into `count` code points. The limit is
// in code points because servers count them. A single character, such as an emoji, can consist of up to 16
// code points.
std::string_view TruncateText(std::string_view text, int count);

}  // namespace engine
