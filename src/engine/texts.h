// The words of the game in the player's language, from assets/texts/<language>.json.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The language by its code ("de", "pt-BR"); English at first. Returns false and changes nothing when there
// are no texts in that language. Whatever shows words looks them up at use, so a change shows at once.
bool SetLanguage(std::string_view code);
const std::string& Language();
// The codes of all languages that there are texts in.
const std::vector<std::string>& Languages();
// What the device is set to, as "de_DE.UTF-8" or "de", the most wanted first; may be empty.
std::vector<std::string> SystemLocales();
// The language for a device that is set to those: that of the first one that there are texts in, if need be
// those of another country; English for all others.
std::string LanguageFor(const std::vector<std::string>& locales);
// Grows with each change of the language.
uint32_t LanguageChanges();

// The words of that key, with markup; in English when the language lacks them, and the key itself when there
// are none at all, which is reported.
const std::string& Term(std::string_view key);
bool HasTerm(std::string_view key);

}  // namespace engine
