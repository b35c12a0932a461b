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
                              "مرحبا| |بالعالم", "a|שלום|!", "नमस्ते| |x", "วั|ส|ดี| |น้ำ"}) {
    std::string text = letters;
    std::erase(text, '|');
    EXPECT_EQ(Split(text), letters);
  }
  std::string endless;
  for (int i = 0; i < 60; ++i) endless += "ب";
  EXPECT_GE(std::ranges::count(Split(endless), '|'), 2) << "long words must be split, so that lines can end";
}

TEST(WholeLetters, IncludeSeparateAccents) {
  for (const auto& [parts, letter] :
       {std::pair("e\u0301", U'é'), {"e\u0302\u0301", U'ế'}, {"か\u3099", U'が'}}) {
    size_t at = 0;
    EXPECT_EQ(NextLetter(parts, at), letter);
    EXPECT_EQ(at, std::string_view(parts).size());
  }
  // Signs of other scripts, before and after letters.
  for (const char* letters : {"\u070F|b|\u0BCD|a|d", "\u0600|b", "\u070F|b\uFE0F", "あ|\u3099"}) {
    std::string text = letters;
    std::erase(text, '|');
    EXPECT_EQ(Split(text), letters) << "letters and visible marks mustn't disappear";
  }
  // Between letters, this sign can reverse their order.
  EXPECT_FALSE(IsInvisible(U'\u070F')) << "an invisible sign could turn a harmless text into a bad word";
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

// Each text is a single letter.
const struct {
  const char* Text;
  Typeface Face;
} samples[] = {{"مرحبا", Typeface::Arabic},
               {"שלום", Typeface::Hebrew},
               {"नमस्ते", Typeface::Devanagari},
               {"ดี", Typeface::Thai},
               {"👨‍👩‍👧", Typeface::Emoji},
               {"★", Typeface::Motoya},
               {"Ж", Typeface::Lato},
               {"₽", Typeface::Noto}};

const Fonts::GlyphInfo& FindGlyph(std::string_view letter) {
  size_t at = 0;
  return Fonts::Instance().Find(NextLetter(letter, at), true);
}

TEST(WholeLetters, HaveATypeface) {
  for (const auto& [text, face] : samples) EXPECT_EQ(FindGlyph(text).Face, face) << text;
}

TEST(WholeLetters, AreDrawnAsWideAsTheirAdvance) {
  for (const auto& [text, face] : samples)
    for (const int emPixels : {40, 200}) {
      const Fonts::GlyphInfo& glyph = FindGlyph(text);
      const float pixels = float(Fonts::Instance().Draw(glyph, emPixels, 0).Pixels.Width);
      EXPECT_NEAR(pixels / float(emPixels), glyph.Advance, 0.25f) << text << " at " << emPixels;
    }
}

TEST(WholeLetters, AreWhiteExceptForEmoji) {
  for (const auto& [text, face] : samples) {
    const Image image = Fonts::Instance().Draw(FindGlyph(text), 40, 0).Pixels;
    bool isColored = false;
    for (size_t i = 0; i < image.Pixels.size(); i += 4)  // white pixels have the same red as alpha
      isColored |= image.Pixels[i] != image.Pixels[i + 3];
    EXPECT_EQ(isColored, face == Typeface::Emoji) << text;
  }
}

}  // namespace
}  // namespace engine
