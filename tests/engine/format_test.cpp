#include "engine/format.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/ease.h"
#include "engine/texts.h"

namespace engine {
namespace {

TEST(Format, FillsPatterns) {
  EXPECT_EQ(Format("{0} of {1}: {0}", 3, "nine"), "3 of nine: 3");
  EXPECT_EQ(Format("{{{0}}}", std::string("x")), "{x}");
  EXPECT_EQ(Format("{0} {1} {2}", 0.1f, 2.5, true), "0.1 2.5 True");
  EXPECT_EQ(Format("{0} {1}", Ease::OutQuad, Ease(99)), "OutQuad 99");
  const struct {
    const char* Pattern;
    double Value;
    const char* Text;
  } numbers[] = {
      {"{0:n0}", 1234567, "1,234,567"},
      {"{0:n0}", -1234, "-1,234"},
      {"{0:n0}", 999, "999"},
      {"{0:n}", 1234.5, "1,234.50"},
      {"{0:00}", 7, "07"},
      {"{0:00}", -7, "-07"},
      {"{0:00}", 123, "123"},
      {"{0:0.00}", 2.005, "2.00"},
      {"{0:0.00}", -0.001, "0.00"},
      {"{0}", -0.0, "0"},
      {"{0:00}", std::numeric_limits<double>::infinity(), "inf"},
  };
  for (const auto& [pattern, value, text] : numbers) EXPECT_EQ(Format(pattern, value), text);
  EXPECT_EQ(Format("{0:n0}", std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
  EXPECT_GT(Format("{0:0.00}", 1e300).size(), 300u) << "even the longest numbers must fit";
}

TEST(Format, WritesNumbersAsInThePlayersLanguage) {
  SetLanguage("de");
  EXPECT_EQ(Format("{0:n0} {0:n1} {0:0.0}", 22900.5), "22.900 22.900,5 22900.5");
  SetLanguage("ru");
  EXPECT_EQ(Format("{0:n0}", 22900), "22\u00A0900");
  SetLanguage("en");
}

TEST(Format, LeavesInvalidPlaceholdersUnchanged) {
  for (const char* pattern : {"{1}", "{", "}", "{}", "{-1}", "{x} and {0", "{99999999999999999999}", "a { b"})
    EXPECT_EQ(Format(pattern, 5), pattern);
  EXPECT_EQ(Format("{0}"), "{0}");
  EXPECT_EQ(Format("{0:nonsense}", 5), "5");
  EXPECT_EQ(Format("{0}", "{0}"), "{0}");
}

TEST(Format, ParsesATextOnlyIfAllOfItIsANumber) {
  EXPECT_EQ(ToNumber<int>("-12"), -12);
  EXPECT_EQ(ToNumber<float>("0.1"), 0.1f);
  EXPECT_EQ(ToNumber<int>("+3"), 3);
  for (const char* text : {"", " 1", "1 ", "1,000", "1x", "2147483648", "+", "+-3", "++3"})
    EXPECT_FALSE(ToNumber<int>(text)) << text;
  EXPECT_EQ(ToNumber<double>("-12.5e-1"), -1.25);
  for (const char* text :
       {"", " 1", "1 ", "++1", "1,5", "1.5.2", "0x10", "1e", "inf", "nan", "1e39", "-1e999"})
    EXPECT_FALSE(ToNumber<float>(text)) << text;
}

}  // namespace
}  // namespace engine
