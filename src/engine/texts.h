// The words of the game in the player's language, from assets/texts/<language>.json.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The language by its code ("de", "pt-BR"); English at first. Returns false and changes nothing when there
// are no texts in that language. Whatever shows words looks them up at use, so a change shows at once.
bool SetLanguage(std::string_view code);
const std::string& Language();
// What the device is set to, as "de_DE.UTF-8"; may be empty.
std::string_view SystemLocale();
// Grows with each change of the language.
uint32_t LanguageChanges();

// The words of that key, with markup; in English when the language lacks them, and the key itself when there
// are none at all, which is reported.
const std::string& Term(std::string_view key);
bool HasTerm(std::string_view key);

}  // namespace engine
