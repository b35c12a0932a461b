#include "engine/pattern.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Pattern, MatchesAnyPartOfAText) {
  const struct {
    const char *Pattern, *Text;
    bool Found;
  } cases[] = {
      {"b[aä]d", "so bäd", true},         {"^[b I3 l3][a @]", "bat", true},
      {"^bad", "so bad", false},          {"\\bпло", "это плохо", true},
      {".{3}$", "日本語", true},          {"^.{3}$", "日本", false},
      {"bad", "\xFF\xC3 bad \xE6", true}, {"", "", true},
  };
  for (const auto& [pattern, text, found] : cases)
    EXPECT_EQ(Pattern(pattern).Matches(text), found) << pattern << " in " << text;
}

TEST(Pattern, NeverMatchesIfItIsInvalidOrMalicious) {
  for (const char* broken : {"(", "[z", "a{99999}", "(?1)\\C", "\xFF"})
    EXPECT_FALSE(Pattern(broken).Matches("(z")) << broken;
  EXPECT_FALSE(Pattern(std::string(20000, 'a')).Matches(std::string(20000, 'a')));
  Pattern hostile("(a+)+$");
  EXPECT_TRUE(hostile.Matches("aaa"));
  EXPECT_FALSE(hostile.Matches(std::string(500, 'a') + "b"));
  EXPECT_FALSE(hostile.Matches("aaa")) << "a pattern that took too long must stay disabled";
  EXPECT_FALSE(Pattern("(*LIMIT_MATCH=4000000000)(a+)+$").Matches(std::string(500, 'a') + "b"));
}

}  // namespace
}  // namespace engine
