// Letters of a text in UTF-8.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// What stands for bytes that are no letter.
inline constexpr char32_t NotALetter = 0xFFFD;

// The letter that begins at a byte, which moves on to the next one. Broken bytes read as one NotALetter each.
char32_t NextCode(std::string_view text, size_t& at);
// The other direction: adds the letter to the text.
void AppendCode(std::string& text, char32_t code);

// The text with the capitals of the game's languages in small.
std::string SmallLetters(std::string_view text);

// The text with a blank in place of each line break and other control character, and without broken bytes.
std::string OneLine(std::string_view text);

// Whether it belongs to the letter before it: accents, vowel signs, forms and colours of emoji.
bool IsMark(char32_t code);
// Whether nothing is drawn for it by itself: marks on letters, joiners, directions of writing and the like.
bool IsInvisible(char32_t code);
// Where the character ends that begins at a byte, as people count: a letter with its accents, a flag, an
// emoji with its colour of skin, a whole family. What is piled up beyond sense makes several.
size_t CharacterEnd(std::string_view text, size_t at);
// The beginning of the text in whole characters, of so many codes at most. This is how servers count, and how
// long a text is for whoever has to store or draw it: one character can be as long as 16 letters.
std::string_view FirstCodes(std::string_view text, int count);

}  // namespace engine
