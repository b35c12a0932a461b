// Cleans and checks texts that players have written.
#pragma once

#include <string>
#include <string_view>

namespace game {

struct StringExtensions {
  // Replaces each run of invalid or unprintable characters with one "?".
  static std::string Printable(std::string_view text);
  // Remove whitespace at both ends, or only at the beginning.
  static std::string_view Trim(std::string_view text);
  static std::string_view TrimStart(std::string_view text);
};

struct RegexLib {
  // Removes characters that players may not use. Typographic apostrophes become plain ones, and runs of
  // spaces become a single one.
  static std::string GetAvailableCharacters(std::string_view text);
  // Removes markup: comments, and tags that start with a lower-case letter.
  static std::string RemoveTags(std::string_view text);
  // Cleans texts that players write about themselves or their team: removes markup and whitespace at the
  // beginning, and replaces line breaks and other runs of whitespace with a single space.
  static std::string CleanLine(std::string_view text);
  // Returns the number of letters and digits, which must be greater than 2 in a valid name. Japanese and
  // Chinese characters count twice, because names in these languages are short.
  static int CountNameLetters(std::string_view text);
  // Whether the text contains an e-mail address.
  static bool IsEmail(std::string_view text);
};

}  // namespace game
