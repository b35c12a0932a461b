// Cleans and checks text that players have written, and splits stored text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct StringExtensions {
  // Replaces each run of invalid or unprintable characters with one "?".
  static std::string Printable(std::string_view text);
  // Remove whitespace at both ends, or only at the beginning.
  static std::string_view Trim(std::string_view text);
  static std::string_view TrimStart(std::string_view text);
  // Splits the text at each separator. Keeps empty parts. The parts refer to `text`, so it has to outlive
  // them.
  static std::vector<std::string_view> Split(std::string_view text, char separator);
};

struct RegexLib {
  // Removes characters that aren't allowed in names. Typographic apostrophes become plain ones, and runs of
  // spaces become a single one.
  static std::string GetAvailableCharacters(std::string_view text);
  // Removes markup: comments, and tags that start with a lower-case letter.
  static std::string RemoveTags(std::string_view text);
  // Cleans text that players write about themselves or their team. Removes markup and leading whitespace.
  // Replaces each run of whitespace, including line breaks, with a single space.
  static std::string CleanLine(std::string_view text);
  // Returns the number of letters and digits, which must be greater than 2 in a valid name. Japanese and
  // Chinese characters count twice, because names in these languages are short.
  static int CountNameLetters(std::string_view text);
  // Whether the text contains an e-mail address.
  static bool IsEmail(std::string_view text);
};

}  // namespace game
