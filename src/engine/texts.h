// Texts of the game in the player's language, from assets/texts/<language>.json.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Sets the language by its code ("de", "pt-BR"). The default is English. Returns false and changes nothing if
// there are no texts in this language. Labels look up their texts when they are drawn, so a change is visible
// at once.
bool SetLanguage(std::string_view code);
const std::string& Language();
// Codes of all languages for which there are texts.
const std::vector<std::string>& Languages();
// Returns the languages in the device's settings, such as "de_DE.UTF-8" or "de", in order of preference; may
// be empty.
std::vector<std::string> SystemLocales();
// Returns the best language of the game for the device's settings. A language of another country is accepted,
// such as "pt-BR" for "pt-PT". If there are no texts for any of the settings, returns "en".
std::string LanguageFor(const std::vector<std::string>& locales);
// Returns the number of language changes so far. Code that caches texts uses it to notice a change.
uint32_t LanguageChangeCount();

// Returns the text of a key, with markup. If the current language lacks it, returns the English text. If that
// is missing, too, returns the key itself and reports it.
const std::string& Term(std::string_view key);
bool HasTerm(std::string_view key);

}  // namespace engine
