// Texts of other people, made fit for the game.
#pragma once

#include <string>
#include <string_view>

namespace game {

struct StringExtensions {
  // The text with one "?" in place of each run of letters that the game doesn't show.
  static std::string Printable(std::string_view text);
};

struct RegexLib {
  // What players may write: typographic apostrophes become plain ones, letters outside of the allowed ones
  // are left out, and runs of blanks become one.
  static std::string GetAvailableCharacters(std::string_view text);
  // How many Latin letters and digits there are: a name needs more than 2.
  static int CountAsciiLetters(std::string_view text);
  // Whether an e-mail address stands somewhere in the text.
  static bool IsEmail(std::string_view text);
};

}  // namespace game
