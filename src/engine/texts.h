// Text of the game in the player's language, from assets/texts/<language>.json.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Sets the language by its code ("de", "pt-BR"). The default is English. Returns false and changes nothing if
// the game isn't available in this language. Labels look up their text when they are drawn, so a change is
// visible at once.
bool SetLanguage(std::string_view code);
const std::string& Language();
// Codes of all languages in which the game is available.
const std::vector<std::string>& Languages();
// Returns the languages in the device's settings, such as "de_DE.UTF-8" or "de", in order of preference; may
// be empty.
std::vector<std::string> SystemLocales();
// Returns the code of the game's language that best matches the device's settings. A regional variant is also
// accepted, such as "pt-BR" for "pt-PT". If no language matches, returns "en".
std::string LanguageFor(const std::vector<std::string>& locales);
// Returns the number of language changes so far. Code that caches text uses it to notice a change.
uint32_t LanguageChangeCount();

// Returns the text for a key, including its markup. If the current language lacks the text, returns the
// English one. If that is missing as well, logs an error and returns the key itself.
const std::string& Term(std::string_view key);
bool HasTerm(std::string_view key);

}  // namespace engine
