// Markup, line breaks and fitting.
#include "engine/text_layout.h"

#include <gtest/gtest.h>

#include "engine/text_clusters.h"
#include "engine/utf8.h"

namespace engine {
namespace {

// Returns letters with fixed widths: one em for Japanese and Chinese characters, half an em for all others.
std::vector<Letter> ReadLetters(std::string_view text) {
  std::vector<Letter> letters = ReadMarkup(text);
  for (Letter& letter : letters) letter.Advance = letter.Code < 0x2E80 ? 0.5f : 1.0f;
  return letters;
}

// Returns the lines, separated by |, and the size in per cent if it isn't 100.
std::string Lines(std::string_view text, TextBox box) {
  const std::vector<Letter> letters = ReadLetters(text);
  const TextLayout layout = LayOut(letters, box);
  std::string lines;
  for (const TextLayout::Line& line : layout.Lines) {
    if (&line != &layout.Lines.front()) lines += '|';
    for (size_t i = line.Begin; i < line.End; ++i)
      if (letters[i].Code < FirstClusterCode)
        AppendCodePoint(lines, letters[i].Code);
      else
        lines += GetTextCluster(letters[i].Code).Text;
  }
  if (layout.Size < 1) lines += " " + std::to_string(std::lround(layout.Size * 100)) + "%";
  return lines;
}

TEST(TextLayout, BreaksLinesWhereTheLanguageAllows) {
  const struct {
    const char* Text;
    float Width;
    const char* Lines;
  } cases[] = {
      {"One fine day", 4, "One fine|day"},
      {"One  fine", 2, "One|fine"},
      {"One very fine sunny day", 10, "One very fine|sunny day"},  // no single word on the last line
      {"a\nb  \nc", 0, "a|b|c"},
      {"well-known", 3, "well-|known"},
      {"oui, touche-les", 6, "oui,|touche-les"},
      {"Help me, I lost :(", 8.5f, "Help me,|I lost :("},  // smileys and addresses stay whole
      {"See brisklet.com/?id=5 now", 9, "See|brisklet.com/?id=5|now"},
      {"\u200Eabcdef\n\u200Babcdef", 2.5f, "\u200Eabcd|ef|\u200Babcd|ef"},  // copied with invisible marks
      {"Bien bravo\u00A0!", 5, "Bien|bravo\u00A0!"},  // the word wraps together with its exclamation mark
      {"Ô bravo !", 3.5f, "Ô|bravo !"},               // also after an ordinary space
      {"Oh bravo !", 3.5f, "Oh|bravo !"},
      {"ブロック", 2, "ブ|ロッ|ク"},                         // a line can't begin with a small letter
      {"消します。終", 4, "消しま|す。終"},                  // a line can't begin with a full stop
      {"消します～終", 4, "消しま|す～終"},                  // or a wave dash
      {"またね〜明日も遊ぼう", 6, "またね〜|明日も遊ぼう"},  // but the next line begins after it
      {"ボムに。まわりを消します。", 9, "ボムに。|まわりを消します。"},  // a sentence stays together
      {"一起，那可是超级大的。走", 9, "一起，|那可是超级大的。走"},  // a part of a sentence stays together
      {"あいう「え」", 4, "あいう|「え」"},  // a line can't end with an opening bracket
      {"5个方块变火箭", 3.5f, "5个方块|变火箭"},
      {"还没结束。", 3, "还没|结束。"},           // Chinese words stay whole
      {"ขอชีวิตหน่อยได้ไหม", 6, "ขอชีวิต|หน่อย|ได้ไหม"},  // so do Thai ones
      {"別のスマホにお引っこしできます。", 13, "別のスマホに|お引っこしできます。"},  // words stay whole
      {"いやなメッセージでしたか？", 11, "いやな|メッセージでしたか？"},
      {"進み具合を保存できません。", 9, "進み具合を|保存できません。"},
      {"走ります踊ります歌う", 5, "走ります|踊ります|歌う"},  // words stay whole, even on more lines
      {"abcdefgh ij", 2, "abcd|efgh|ij"},  // only a word that is wider than the line is broken
  };
  for (const auto& c : cases) {
    TextBox box;
    box.Width = c.Width;
    EXPECT_EQ(Lines(c.Text, box), c.Lines) << c.Text;
  }
}

TEST(TextLayout, ShrinksToFitTheBox) {
  TextBox box;
  box.MinScale = 0.7f;
  box.Width = 4;
  box.Lines = 1;
  EXPECT_EQ(Lines("12345678", box), "12345678");
  EXPECT_EQ(Lines("123456789", box), "123456789 88%");
  EXPECT_EQ(Lines("Much too long for it", box), "Much too long for it 70%");
  box.Lines = 2;
  EXPECT_EQ(Lines("Three short words", box), "Three short|words 73%");
  EXPECT_EQ(Lines("Wonderfully long", box), "Wonderfully|long 73%")
      << "the text must shrink rather than break a word";
  box.MinScale = 1;
  EXPECT_EQ(Lines("One two three four five", box), "One two|three") << "further lines are left out";
}

TEST(TextLayout, CutsOnlyLinesThatAreTooLong) {
  TextBox box{.Width = 8, .Lines = 1, .CutsLongLines = true};
  EXPECT_EQ(Lines("すき今日もたのしい！お", box), "すき今日もたのし");
  box.Lines = 0;
  EXPECT_EQ(Lines("すき今日もたのしい！お", box), "すき|今日もたのしい！|お") << "all lines fit";
}

TEST(TextLayout, PlacesLettersAroundTheMiddleOfTheCapitals) {
  const std::vector<Letter> letters = ReadLetters("ab\nc");  // each is half an em wide
  TextBox box;
  TextLayout layout = LayOut(letters, box);
  EXPECT_FLOAT_EQ(layout.Positions[0].x, -0.5f);
  EXPECT_FLOAT_EQ(layout.Positions[1].x, 0);
  EXPECT_FLOAT_EQ(layout.Positions[0].y, LineHeight / 2 - HalfCapitalHeight);
  EXPECT_FLOAT_EQ(layout.Positions[3].y, -LineHeight / 2 - HalfCapitalHeight);
  box.FromTop = true;
  box.Align = Align::Right;
  box.Spacing = 0.1f;
  layout = LayOut(letters, box);
  EXPECT_FLOAT_EQ(layout.Positions[0].x, -1.1f) << "no spacing after the last letter";
  EXPECT_FLOAT_EQ(layout.Positions[0].y, -HalfCapitalHeight);
}

TEST(TextLayout, ReadsMarkupOnlyInTextsOfTheGame) {
  const std::vector<Letter> letters = ReadMarkup("a<color=#FF0000>b<size=50%>c</size></color>d");
  ASSERT_EQ(letters.size(), 4u);
  EXPECT_EQ(letters[1].Color, (Color{1, 0, 0, 1}));
  EXPECT_FLOAT_EQ(letters[2].Size, 0.5f);
  EXPECT_EQ(letters[2].Color, letters[1].Color);
  EXPECT_FALSE(letters[3].Color);
  for (const char* plain : {"a<b", "<size=5>", "</size>", "<color=#12345G>", "<size=-1%>", "1 < 2 > 0"})
    EXPECT_EQ(ReadMarkup(plain).size(), std::string_view(plain).size()) << plain;
  EXPECT_EQ(ReadPlain("<size=80%>").size(), 10u);
}

TEST(TextLayout, ReplacesInvalidCharacters) {
  const std::vector<Letter> broken = ReadPlain("\xE3\x81x\xFF\u044F");
  ASSERT_EQ(broken.size(), 4u);
  EXPECT_EQ(broken[1].Code, U'x');
  EXPECT_EQ(broken[3].Code, U'я');
  // Other players may send invalid codes: half a surrogate pair, overlong encodings and codes beyond Unicode.
  for (const char* code : {"\xED\xA0\xBD", "\xE0\x81\x81", "\xF0\x80\x81\x81", "\xF4\xA3\xA3\xA3"})
    for (const Letter& letter : ReadPlain(code)) EXPECT_EQ(letter.Code, ReplacementCharacter) << code;
}

// A Hebrew word is a single letter, like a space.
TEST(TextLayout, PlacesRightToLeftWordsInReverseOrder) {
  const struct {
    const char* Text;
    std::vector<size_t> FromLeft;  // indices of the letters, from left to right
  } cases[] = {
      {"a שלום עולם b", {0, 1, 4, 3, 2, 5, 6}},
      {"שלום 12 עולם!", {6, 5, 4, 2, 3, 1, 0}},
      {"שלום 😀 עולם 1,2", {6, 7, 8, 5, 4, 3, 2, 1, 0}},
      {"שלום ab עולם טוב", {7, 6, 5, 4, 2, 3, 1, 0}},
      {"דוד כהן a b משה לוי", {2, 1, 0, 3, 4, 5, 6, 7, 10, 9, 8}},              // two names in a sentence
      {"\u200Eא ב ג a ד ה ו", {5, 4, 3, 2, 1, 0, 6, 7, 8, 13, 12, 11, 10, 9}},  // long names
      {"ישראלים离开了小队", {0, 1, 2, 3, 4, 5}},                                // most words are Chinese
      {"\u202Eab\u05D0", {0, 1, 2, 3}},  // invisible marks can't reverse the order
  };
  for (const auto& c : cases) {
    std::vector<Letter> letters = ReadPlain(c.Text);
    for (Letter& letter : letters) letter.Advance = 1;
    const TextLayout layout = LayOut(letters, {});
    ASSERT_EQ(layout.Positions.size(), c.FromLeft.size()) << c.Text;
    for (size_t i = 1; i < c.FromLeft.size(); ++i)
      EXPECT_LT(layout.Positions[c.FromLeft[i - 1]].x, layout.Positions[c.FromLeft[i]].x)
          << c.Text << " " << i;
  }
  EXPECT_EQ(ReadPlain("(שלום)")[0].Code, U')') << "brackets are mirrored";
}

}  // namespace
}  // namespace engine
