#include "engine/texts.h"

#include <SDL_locale.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <cstdlib>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/number_separators.h"
#include "engine/per_run.h"
#include "engine/value.h"

namespace engine {
namespace {

using TextMap = std::map<std::string, std::string, std::less<>>;

// Returns all text in a language, indexed by key; empty if there is none. Each language is read only once.
const TextMap& TextsOf(std::string_view code) {
  static std::map<std::string, TextMap, std::less<>> all;
  if (auto known = all.find(code); known != all.end()) return known->second;
  TextMap& words = all[std::string(code)];
  const std::string name = "texts/" + std::string(code) + ".json";
  const auto file = ReadAsset(name);
  if (!file) return words;
  RunGuarded(name, [&] {
    for (const auto& [key, value] : Value::Parse(*file).Members()) words.emplace(key, value.AsString());
  });
  return words;
}

PerRun<std::string> language{"en"};
PerRun<TextMap> missing;  // keys without text; the keys themselves are shown
uint32_t languageChangeCount = 0;

NumberSeparators SeparatorsOf(std::string_view language) {
  constexpr std::string_view points[] = {"de", "es", "it", "pt", "tr"}, blanks[] = {"fr", "ru"};
  const auto isIn = [language](const auto& codes) {
    return std::ranges::find(codes, language.substr(0, 2)) != std::end(codes);
  };
  if (isIn(points)) return {".", ","};
  return isIn(blanks) ? NumberSeparators{"\u00A0", ","} : NumberSeparators{};
}

const std::string* Find(std::string_view key) {
  for (std::string_view code : {std::string_view(*language), std::string_view("en")}) {
    const TextMap& words = TextsOf(code);
    if (auto found = words.find(key); found != words.end()) return &found->second;
  }
  return nullptr;
}

}  // namespace

bool SetLanguage(std::string_view code) {
  if (TextsOf(code).empty()) return false;
  language = std::string(code);
  Separators = SeparatorsOf(code);
  ++languageChangeCount;
  return true;
}

const std::string& Language() { return language; }

const std::vector<std::string>& Languages() {
  static const std::vector<std::string> all = ListAssets("texts", ".json");
  return all;
}

// Reads the environment variables first, because on desktop systems, they take precedence over the system's
// settings.
std::vector<std::string> SystemLocales() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) return {value};
  std::vector<std::string> locales;
  SDL_Locale* const all = SDL_GetPreferredLocales();
  for (const SDL_Locale* one = all; one && one->language; ++one)
    locales.push_back(one->language + (one->country ? "-" + std::string(one->country) : ""));
  SDL_free(all);
  return locales;
}

std::string LanguageFor(const std::vector<std::string>& locales) {
  const auto withoutRegion = [](std::string_view code) { return code.substr(0, code.find('-')); };
  for (const std::string& locale : locales) {
    std::string code = locale.substr(0, locale.find_first_of(".@"));  // "pt_PT.UTF-8" becomes "pt-PT"
    std::ranges::replace(code, '_', '-');
    if (std::ranges::count(Languages(), code)) return code;
    const auto sameLanguage = std::ranges::find(Languages(), withoutRegion(code), withoutRegion);
    if (sameLanguage != Languages().end()) return *sameLanguage;
  }
  return "en";
}

uint32_t LanguageChangeCount() { return languageChangeCount; }

const std::string& Term(std::string_view key) {
  if (const std::string* words = Find(key)) return *words;
  const auto [entry, first] = missing->emplace(key, key);
  if (first) ReportFailure("Texts", "no text for \"" + entry->first + "\"");
  return entry->second;
}

bool HasTerm(std::string_view key) { return Find(key) != nullptr; }

}  // namespace engine
