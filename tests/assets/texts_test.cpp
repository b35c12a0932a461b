// Every translation must contain all texts of the English version, with the same placeholders.
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/assets.h"
#include "engine/value.h"

namespace engine {
namespace {

// Returns the placeholders and tags in a string, such as {0}, <size= and </size>. Ignores their order,
// because it can differ between languages.
std::multiset<std::string> Marks(const std::string& text) {
  static const std::regex mark(R"(\{[^}]*\}|</?\w+[=>]|>5<)");
  return {std::sregex_token_iterator(text.begin(), text.end(), mark), {}};
}

Value TextsOf(const std::string& language) try {
  return Value::Parse(ReadAsset("texts/" + language + ".json").value());
} catch (const ValueError& error) {
  throw ValueError(language + ".json: " + error.what());
}

TEST(Texts, AreCompleteInEveryLanguage) {
  const Value english = TextsOf("en");
  const auto languages = ListAssets("texts", ".json");
  ASSERT_FALSE(languages.empty());
  for (const std::string& language : languages) {
    const Value texts = TextsOf(language);
    EXPECT_EQ(texts.Size(), english.Size()) << language;
    for (const auto& [key, text] : english.Members()) {
      EXPECT_FALSE(texts[key].AsString().empty()) << language << " " << key;
      EXPECT_EQ(Marks(texts[key].AsString()), Marks(text.AsString())) << language << " " << key;
    }
  }
}

}  // namespace
}  // namespace engine
