// Text clusters, each of which counts as a single letter: emoji, and whole words in scripts such as Arabic.
#include "engine/text_clusters.h"

#include <gtest/gtest.h>

#include "engine/fonts.h"
#include "engine/utf8.h"

namespace engine {
namespace {

// Returns the letters, separated by |.
std::string Split(std::string_view text) {
  std::string letters;
  for (size_t at = 0, begin = 0; at < text.size(); begin = at) {
    NextLetter(text, at);
    if (begin) letters += '|';
    letters += text.substr(begin, at - begin);
  }
  return letters;
}

TEST(WholeLetters, JoinCharactersThatAreDrawnTogether) {
  for (const char* letters : {"a|é|я|消", "👨‍👩‍👧|👍🏽|🇩🇪|🇯🇵|1️⃣|1",
                              "مرحبا| |بالعالم", "a|שלום|!", "नमस्ते| |x", "วั|ส|ดี"}) {
    std::string text = letters;
    std::erase(text, '|');
    EXPECT_EQ(Split(text), letters);
  }
  std::string endless;
  for (int i = 0; i < 60; ++i) endless += "ب";
  EXPECT_EQ(std::ranges::count(Split(endless), '|'), 2) << "long words must be split, so that lines can end";
}

// Some chat messages combine thousands of characters into a single letter, to freeze the phones of all team
// members.
TEST(WholeLetters, HaveALimitedLength) {
  for (const auto& [letter, more] :
       {std::pair("👨", "\u200D👩"), {"a", "\u0301"}, {"ب", "\u064B"}, {"a", "\u200Db"}}) {
    std::string pile = letter;
    for (int i = 0; i < 5000; ++i) pile += more;
    EXPECT_LE(CharacterEnd(pile, 0), 64u) << letter;
    const std::string_view first = TruncateText(pile, 100);
    size_t codes = 0;
    for (size_t at = 0; at < first.size(); ++codes) NextCodePoint(first, at);
    EXPECT_LE(codes, 100u);
    EXPECT_GT(codes, 80u);
    for (size_t at = 0; at < first.size();)
      if (const char32_t drawn = NextLetter(first, at); drawn >= FirstClusterCode)
        EXPECT_LE(GetTextCluster(drawn).Text.size(), 64u);
  }
}

TEST(WholeLetters, HaveATypeface) {
  const struct {
    const char* Text;
    Typeface Face;
  } cases[] = {{"مرحبا", Typeface::Arabic},
               {"שלום", Typeface::Hebrew},
               {"नमस्ते", Typeface::Devanagari},
               {"ดี", Typeface::Thai},
               {"👨‍👩‍👧", Typeface::Emoji},
               {"★", Typeface::Motoya},
               {"Ж", Typeface::Lato},
               {"₽", Typeface::Noto}};
  for (const auto& c : cases) {
    size_t at = 0;
    const Fonts::GlyphInfo& found = Fonts::Instance().Find(NextLetter(c.Text, at), true);
    EXPECT_EQ(found.Face, c.Face) << c.Text;
    const Fonts::GlyphImage shape = Fonts::Instance().Draw(found, 40, 0);
    EXPECT_NEAR(float(shape.Pixels.Width) / 40, found.Advance, 0.25f) << c.Text;
    const Fonts::GlyphImage large = Fonts::Instance().Draw(found, 200, 0);
    EXPECT_NEAR(float(large.Pixels.Width) / 200, found.Advance, 0.25f) << c.Text;
    const bool isColored = [&] {
      for (size_t i = 0; i < shape.Pixels.Pixels.size(); i += 4)
        if (shape.Pixels.Pixels[i] != shape.Pixels.Pixels[i + 3]) return true;
      return false;
    }();
    EXPECT_EQ(isColored, c.Face == Typeface::Emoji) << c.Text;
  }
}

}  // namespace
}  // namespace engine
