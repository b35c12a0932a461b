// Texts of other people, made fit for the game.
#pragma once

#include <string>
#include <string_view>

namespace game {

struct StringExtensions {
  // The text with one "?" in place of each run of bytes that are no letters.
  static std::string Printable(std::string_view text);
  // Without blanks at both ends, or at the beginning only.
  static std::string_view Trim(std::string_view text);
  static std::string_view TrimStart(std::string_view text);
};

struct RegexLib {
  // What players may write: typographic apostrophes become plain ones, letters outside of the allowed ones
  // are left out, and runs of blanks become one.
  static std::string GetAvailableCharacters(std::string_view text);
  // The text without markup: tags that begin with a small letter, and comments.
  static std::string RemoveTags(std::string_view text);
  // What players may write about themselves or their team: no markup, no blanks at the beginning, and one
  // blank in place of several or of a line break.
  static std::string CleanLine(std::string_view text);
  // How many letters and digits there are: a name needs more than 2. One of Japanese or Chinese, where names
  // are short, counts as two.
  static int CountNameLetters(std::string_view text);
  // Whether an e-mail address stands somewhere in the text.
  static bool IsEmail(std::string_view text);
};

}  // namespace game
