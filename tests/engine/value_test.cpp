#include "engine/value.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Value, InvalidContentDoesNotMakeTheRestUnreadable) {
  // Values below the 200th level are read as null. The object around the lists is the first level.
  const std::string deep(300, '['), ends(300, ']');
  const std::string levels = std::string(199, '[') + "null" + std::string(199, ']');
  const struct {
    std::string Written, Read;
  } cases[] = {
      {R"("hello \ud83d")", R"("hello �")"},
      {R"("\ude00, \uD83D\n\ud83d\ude00 \\ud83d")", R"("�, �\n😀 \\ud83d")"},
      {"\"Zo\xC3\", \"\xF0\x9F\x98\"", ""},  // invalid, because there are two values
      {"[\"Zo\xC3\", \"\xF0\x9F\x98!\"]", R"(["Zo�","�!"])"},
      {R"([1e999, -1e999, "1e999", 1e5])", R"([null,null,"1e999",100000])"},
      {"{\"a\":" + deep + "{\"a\":1,\"a\":2}" + ends + ",\"b\":1}", "{\"a\":" + levels + ",\"b\":1}"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Written);
    if (c.Read.empty())
      EXPECT_THROW(Value::Parse(c.Written), ValueError);
    else
      EXPECT_EQ(Value::Parse(c.Written).Text(), c.Read);
  }
}

}  // namespace
}  // namespace engine
