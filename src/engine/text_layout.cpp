#include "engine/text_layout.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <charconv>

#include "engine/make_enum_names.h"
#include "engine/text_breaks.h"
#include "engine/text_clusters.h"
#include "engine/utf8.h"

namespace engine {
namespace {

constexpr float SizeStep = 0.025f;
// Factor by which a line may be wider than allowed, due to rounding errors.
constexpr float WidthTolerance = 1.0001f;
// Smallest factor by which a text without spaces is shrunk to avoid breaking a word.
constexpr float MinSizeForWholeWords = 0.85f;

struct TagStyle {
  float Size = 1;
  std::optional<engine::Color> Color{};
};

// Reads a tag at the beginning of the text and updates the stack of styles. Returns the length of the tag, or
// 0 if there is none.
size_t ReadTag(std::string_view text, std::vector<TagStyle>& styles) {
  const size_t end = text.find('>');
  if (end == text.npos) return 0;
  const std::string_view tag = text.substr(1, end - 1);
  TagStyle style = styles.back();
  if (tag == "/size" || tag == "/color") {
    if (styles.size() < 2) return 0;
    styles.pop_back();
    return end + 1;
  }
  const char* const last = tag.data() + tag.size();
  if (tag.starts_with("size=")) {
    int percent = 0;
    const auto [stop, error] = std::from_chars(tag.data() + 5, last, percent);
    if (error != std::errc() || stop + 1 != last || *stop != '%' || percent <= 0) return 0;
    style.Size *= float(percent) / 100;
  } else if (tag.starts_with("color=#") && tag.size() == 13) {
    unsigned rgb = 0;
    const auto [stop, error] = std::from_chars(tag.data() + 7, last, rgb, 16);
    if (error != std::errc() || stop != last) return 0;
    style.Color = engine::Color{float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255};
  } else {
    return 0;
  }
  styles.push_back(style);
  return end + 1;
}

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == '\n'; }

// Text without markup, in the form that the library ICU expects.
struct PlainText {
  icu::UnicodeString Units;
  std::vector<int32_t> Begins;  // for each letter, its first unit
};

bool IsOneOf(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }
bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }

// Japanese has no spaces. These hiragana show where words begin and end: "o" and "go" are polite prefixes;
// "ni", "ha" and "de" are usually particles, which end a word, unless one of the last group follows.
constexpr std::u32string_view PolitePrefixes = U"おご", Particles = U"にはで";
constexpr std::u32string_view ParticleContinuations = U"はもとのにがをへでかしすき";
// The characters that Japanese keyboards type for a wave dash. It often ends a sentence in chats.
constexpr std::u32string_view WaveDashes = U"〜～";

bool IsPolitePrefix(std::span<const Letter> letters, size_t i) {
  return IsOneOf(letters[i].Code, PolitePrefixes) && i + 1 < letters.size() &&
         !IsHiragana(letters[i + 1].Code);
}

// Whether this letter, which isn't the last one, is a particle.
bool IsParticle(std::span<const Letter> letters, size_t i) {
  if (letters[i].Code == U'を') return true;
  return i > 0 && IsOneOf(letters[i].Code, Particles) && !IsHiragana(letters[i - 1].Code) &&
         !IsOneOf(letters[i + 1].Code, ParticleContinuations);
}

// Whether a line break before this letter would split a Japanese word. A word begins with a kanji, a katakana
// or a polite prefix, and ends after the hiragana that follow, or after a particle or a wave dash.
bool IsWithinJapaneseWord(std::span<const Letter> letters, size_t i) {
  const char32_t before = letters[i - 1].Code, after = letters[i].Code;
  if (IsBlank(before) || IsOneOf(before, WaveDashes) || u_charType(UChar32(after)) == U_START_PUNCTUATION)
    return false;
  if (IsHiragana(after)) return !IsPolitePrefix(letters, i) && !IsParticle(letters, i - 1);
  return !IsHiragana(before) || IsPolitePrefix(letters, i - 1);
}

// Whether at least four letters follow the hyphen before this letter. Otherwise, a line mustn't end there:
// not "Touche-|les".
bool IsLongAfterHyphen(std::span<const Letter> letters, size_t i) {
  constexpr size_t minLetters = 4;
  const auto isLetter = [](const Letter& letter) { return bool(u_isalpha(UChar32(letter.Code))); };
  return i + minLetters <= letters.size() && std::ranges::all_of(letters.subspan(i, minLetters), isLetter);
}

// Whether a line break between these letters would split a Western word, a sign such as ":(" or an address.
// ICU allows some of these breaks.
bool IsWithinWesternWord(char32_t before, char32_t after) {
  constexpr char32_t endOfCyrillic = 0x530;
  return before > ' ' && before != '-' && before < endOfCyrillic && after < endOfCyrillic;
}

// Finds all places where a line may end. ICU's dictionary finds the words of Chinese and Thai, but splits
// Japanese verbs.
void SetBreaks(std::span<Letter> letters, const PlainText& text) {
  UBreakIterator* const lines = FindBreaks<UBRK_LINE>(text.Units);
  UBreakIterator* const words = FindBreaks<UBRK_WORD>(text.Units);
  const bool isJapanese = std::ranges::any_of(letters, IsHiragana, &Letter::Code);
  for (size_t i = 1; i < letters.size(); ++i) {
    const auto before = UChar32(letters[i - 1].Code);
    if (!ubrk_isBoundary(lines, text.Begins[i]) || IsOneOf(letters[i].Code, WaveDashes)) continue;
    if (IsWithinWesternWord(letters[i - 1].Code, letters[i].Code)) continue;
    if (before == '-' && !IsLongAfterHyphen(letters, i)) continue;
    if (u_hasBinaryProperty(before, UCHAR_S_TERM))
      letters[i].Break = Letter::AfterSentence;
    else if (u_hasBinaryProperty(before, UCHAR_TERMINAL_PUNCTUATION))
      letters[i].Break = Letter::AfterClause;
    else if (isJapanese ? !IsWithinJapaneseWord(letters, i) : bool(ubrk_isBoundary(words, text.Begins[i])))
      letters[i].Break = Letter::AfterWord;
    else
      letters[i].Break = Letter::AnyBreak;
  }
}

// Whether more than two thirds of the words run from right to left. A simple majority isn't enough:
// "משה בן דוד הלוי joined the team." is English.
bool MostWordsRunLeft(const icu::UnicodeString& text) {
  UBreakIterator* const words = FindBreaks<UBRK_WORD>(text);
  int difference = 0;
  for (int32_t at = ubrk_first(words); at < text.length(); at = ubrk_next(words)) {
    const UCharDirection direction = u_charDirection(text.char32At(at));
    if (direction == U_LEFT_TO_RIGHT) difference -= 2;
    if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) ++difference;
  }
  return difference > 0;
}

// Finds the direction of each letter. The direction of the whole text depends on most of its words, not on
// the first one: "דוד joined the team." is English. With a left-to-right mark at its beginning, the text
// always runs from left to right.
void SetDirections(std::span<Letter> letters, const PlainText& text) {
  static UBiDi* const bidi = ubidi_open();
  const auto analyse = [&](UBiDiLevel level) {
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(bidi, text.Units.getBuffer(), text.Units.length(), level, nullptr, &error);
  };
  analyse(0);
  if (ubidi_getDirection(bidi) == UBIDI_LTR) return;
  if (letters[0].Code != U'\u200E' && MostWordsRunLeft(text.Units)) analyse(1);
  for (size_t i = 0; i < letters.size(); ++i) {
    Letter& letter = letters[i];
    letter.DirectionLevel = ubidi_getLevelAt(bidi, text.Begins[i]);
    if (letter.DirectionLevel % 2) letter.Code = char32_t(u_charMirror(UChar32(letter.Code)));
  }
}

std::vector<Letter> ReadLetters(std::string_view text, bool hasMarkup) {
  std::vector<Letter> letters;
  std::vector<TagStyle> styles(1);
  PlainText plain;
  for (size_t at = 0; at < text.size();) {
    if (hasMarkup && text[at] == '<')
      if (const size_t length = ReadTag(text.substr(at), styles)) {
        at += length;
        continue;
      }
    size_t begin = at;
    letters.push_back({NextLetter(text, at), styles.back().Size, styles.back().Color});
    plain.Begins.push_back(plain.Units.length());
    while (begin < at) {
      const auto code = UChar32(NextCodePoint(text, begin));
      // An invisible mark for the direction could reverse the words around a name.
      if (!u_hasBinaryProperty(code, UCHAR_BIDI_CONTROL)) plain.Units.append(code);
    }
  }
  SetBreaks(letters, plain);
  SetDirections(letters, plain);
  return letters;
}

struct LineBreaker {
  std::span<const Letter> Letters;
  TextBox Box;
  float Limit;                          // maximum width of a line at the current size; 0 for no limit
  int BreakQuality = Letter::AnyBreak;  // quality to aim for
  std::vector<TextLayout::Line> Lines{};
  int BreakPenalty = 0;  // how far the line ends fall short of `BreakQuality`, summed over all lines
  int BrokenWords = 0;   // number of lines that end within a word
  bool Fits = true;

  float WidthOf(size_t begin, size_t i) const {
    const Letter& letter = Letters[i];
    return letter.Size * (letter.Advance + (i > begin ? letter.Kerning : 0)) + Box.Spacing;
  }

  // Adds a line without the spaces at its end.
  void Add(size_t begin, size_t end) {
    while (end > begin && IsBlank(Letters[end - 1].Code)) --end;
    float width = end > begin ? -Box.Spacing : 0;
    for (size_t i = begin; i < end; ++i) width += WidthOf(begin, i);
    Lines.push_back({begin, end, width});
    if (Limit && width > Limit * WidthTolerance) Fits = false;
  }

  // Adds the line that starts at `begin`. Returns the start of the next one.
  size_t AddNextLine(size_t begin) {
    const bool wraps = Limit && Box.Lines != 1;
    float width = -Box.Spacing;
    // For each quality, the last line break that is at least as good; `begin` if there is none.
    size_t breaks[] = {begin, begin, begin, begin};
    bool isEmpty = true;  // a line needs more than invisible marks
    for (size_t i = begin; i < Letters.size(); ++i) {
      if (Letters[i].Code == '\n') {
        Add(begin, i);
        return i + 1;
      }
      if (!isEmpty)
        for (int quality = Letters[i].Break; quality >= Letter::AnyBreak; --quality) breaks[quality] = i;
      isEmpty = isEmpty && IsInvisible(Letters[i].Code);
      width += WidthOf(begin, i);
      const bool fits = !wraps || width <= Limit * WidthTolerance || IsBlank(Letters[i].Code);
      if (fits || i == begin) continue;
      size_t end = ChooseBreak(begin, breaks);
      if (end == begin) {  // a single word is longer than the line
        Fits = false;
        end = i;
      }
      Add(begin, end);
      return end;
    }
    Add(begin, Letters.size());
    return Letters.size();
  }

  // Returns the last line break of the quality to aim for, or of the next lower one that exists.
  size_t ChooseBreak(size_t begin, std::span<const size_t, 4> breaks) {
    int quality = BreakQuality;
    while (quality > Letter::AnyBreak && breaks[size_t(quality)] == begin) --quality;
    BreakPenalty += BreakQuality - quality;
    if (quality == Letter::AnyBreak && breaks[Letter::AnyBreak] != breaks[Letter::AfterWord]) ++BrokenWords;
    return breaks[size_t(quality)];
  }

  void CutLongLines() {
    for (TextLayout::Line& line : Lines)
      while (Limit && line.Width > Limit * WidthTolerance && line.End > line.Begin + 1)
        line.Width -= WidthOf(line.Begin, --line.End);
  }

  void Run() {
    size_t next = 0;
    while (next < Letters.size()) next = AddNextLine(next);
    if (Box.Lines && Lines.size() > size_t(Box.Lines)) Fits = false;
  }
};

// Breaks the text again, with another maximum width and another `BreakQuality`. Keeps the result only if it
// is at least as good as before; otherwise returns false.
bool TryToImprove(LineBreaker& breaker, float limit, int quality) {
  LineBreaker other{breaker.Letters, breaker.Box, limit, quality};
  other.Run();
  if (!other.Fits || other.Lines.size() > breaker.Lines.size()) return false;
  if (quality == breaker.BreakQuality && other.BreakPenalty > breaker.BreakPenalty) return false;
  breaker = std::move(other);
  return true;
}

// Finds the narrowest box with the same number of lines. The lines then have about the same length, and the
// last one doesn't consist of a single short word.
void Balance(LineBreaker& breaker) {
  for (float step = breaker.Limit / 2, minStep = step / 100; step > minStep; step /= 2)
    TryToImprove(breaker, breaker.Limit - step, breaker.BreakQuality);
}

// Breaks the text into lines at this size. First finds the smallest number of lines, and then moves the
// breaks to better places without adding lines. `minQuality`: lowest `BreakQuality` to aim for; AfterWord
// avoids breaks within words, even if that takes more lines.
LineBreaker BreakLines(std::span<const Letter> letters, const TextBox& box, float size,
                       int minQuality = Letter::AnyBreak) {
  LineBreaker breaker{letters, box, box.Width / size, minQuality};
  breaker.Run();
  if (!breaker.Fits || breaker.Lines.size() < 2 || !box.Width) return breaker;
  for (int quality = Letter::AfterSentence; quality > minQuality; --quality)
    if (TryToImprove(breaker, breaker.Limit, quality)) break;
  if (box.Align == Align::Center) Balance(breaker);
  return breaker;
}

// Shrinks the text to the largest size at which no word is broken. If there is no such size, adds lines to
// keep words whole.
void AvoidBrokenWords(LineBreaker& breaker, float& size, float smallest) {
  for (float smallerSize = size - SizeStep; smallerSize >= smallest; smallerSize -= SizeStep) {
    LineBreaker smaller = BreakLines(breaker.Letters, breaker.Box, smallerSize);
    if (!smaller.Fits || smaller.BrokenWords) continue;
    size = smallerSize;
    breaker = std::move(smaller);
    return;
  }
  LineBreaker withMoreLines = BreakLines(breaker.Letters, breaker.Box, size, Letter::AfterWord);
  if (withMoreLines.Fits && withMoreLines.BrokenWords < breaker.BrokenWords)
    breaker = std::move(withMoreLines);
}

// Returns the indices of a line's letters, counted from its beginning and sorted by their position from left
// to right.
std::vector<int32_t> VisualOrder(std::span<const Letter> letters, const TextLayout::Line& line) {
  std::vector<UBiDiLevel> levels;
  for (size_t i = line.Begin; i < line.End; ++i) levels.push_back(letters[i].DirectionLevel);
  std::vector<int32_t> order(levels.size());
  ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());
  return order;
}

// Finds the largest size at which the text fits into the box, and breaks it into lines at that size.
LineBreaker FitIntoBox(std::span<const Letter> letters, const TextBox& box, float& size) {
  const float smallest = std::min(box.MinScale, 1.0f);
  for (float nextSize = 1;; nextSize -= SizeStep) {
    size = std::max(nextSize, smallest);
    LineBreaker breaker = BreakLines(letters, box, size);
    if (breaker.Fits && breaker.BrokenWords)
      AvoidBrokenWords(breaker, size, std::max(smallest, MinSizeForWholeWords));
    if (breaker.Fits || size <= box.MinScale) return breaker;
  }
}

void RemoveExtraLines(std::vector<TextLayout::Line>& lines, const TextBox& box) {
  if (!box.Lines || lines.size() <= size_t(box.Lines)) return;
  const auto extra = std::ptrdiff_t(lines.size()) - box.Lines;
  const auto first = box.LastLines ? lines.begin() : lines.end() - extra;
  lines.erase(first, first + extra);
}

// Sets the positions of all letters and scales the widths of the lines.
void PlaceLetters(TextLayout& layout, std::span<const Letter> letters, const TextBox& box) {
  layout.Positions.resize(letters.size());
  const float top = box.FromTop ? 0 : float(layout.Lines.size() - 1) * LineHeight / 2;
  for (size_t i = 0; i < layout.Lines.size(); ++i) {
    TextLayout::Line& line = layout.Lines[i];
    float x = LeftEnd(box.Align, line.Width);
    const float y = top - float(i) * LineHeight - HalfCapitalHeight;
    for (const int32_t position : VisualOrder(letters, line)) {
      const size_t index = line.Begin + size_t(position);
      const Letter& letter = letters[index];
      if (index > line.Begin) x += letter.Size * letter.Kerning;
      layout.Positions[index] = Vec2(x, y) * layout.Size;
      x += letter.Size * letter.Advance + box.Spacing;
    }
    line.Width *= layout.Size;
    layout.Width = std::max(layout.Width, line.Width);
  }
}

}  // namespace

ValueNames EnumNames(Align) { return Names<Align, 3>(); }

float LeftEnd(Align align, float lineWidth) {
  if (align == Align::Left) return 0;
  return align == Align::Right ? -lineWidth : -lineWidth / 2;
}

std::vector<Letter> ReadMarkup(std::string_view text) { return ReadLetters(text, true); }
std::vector<Letter> ReadPlain(std::string_view text) { return ReadLetters(text, false); }

TextLayout LayOut(std::span<const Letter> letters, const TextBox& box) {
  TextLayout layout;
  LineBreaker breaker = FitIntoBox(letters, box, layout.Size);
  if (box.CutsLongLines && layout.Size <= box.MinScale) breaker.CutLongLines();
  layout.Lines = std::move(breaker.Lines);
  RemoveExtraLines(layout.Lines, box);
  PlaceLetters(layout, letters, box);
  return layout;
}

}  // namespace engine
