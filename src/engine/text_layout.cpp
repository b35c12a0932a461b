#include "engine/text_layout.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "engine/make_enum_names.h"
#include "engine/text_clusters.h"

namespace engine {
namespace {

constexpr float SizeStep = 0.025f;
// Factor by which a line may be wider than allowed, due to rounding errors.
constexpr float WidthTolerance = 1.0001f;
// Smallest factor by which a Japanese text is shrunk to avoid breaking a word.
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

// Chinese and Japanese characters, kana, their marks and full-width forms. Korean isn't included, because its
// lines break at spaces.
bool IsIdeographic(char32_t c) {
  return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
         (c >= 0x20000 && c < 0x40000);
}

bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }

bool IsOneOf(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }

bool IsLetter(char32_t c) { return c >= 0xC0 || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == '\n'; }

constexpr std::u32string_view ClosingMarks =
    U"!%),.:;?]}¢°’”†‡›»…‥、。々〉》」』】〕〗〙〟ー゛゜ゝゞ・！％），．：；？］｝～｡｣､･"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ";
constexpr std::u32string_view OpeningMarks = U"([{‘“‹«〈《「『【〔〖〘〝（［｛｢$£¥￥";
// Marks that end a sentence, or a part of one, in Japanese and Chinese.
constexpr std::u32string_view SentenceEnds = U"。！？", ClauseEnds = U"。！？、，；：";
constexpr std::u32string_view NoBreakCharacters = U"\u00A0\u202F\u2007\u2060\uFEFF";

// Whether a line may end between two letters, for example after a space or hyphen, beside a Chinese or
// Japanese character, or between two emoji. No-break spaces prevent a line break, and punctuation stays
// attached to its word.
bool CanBreak(char32_t before, char32_t after) {
  if (IsBlank(after) || IsOneOf(before, NoBreakCharacters) || IsOneOf(after, NoBreakCharacters)) return false;
  if (IsBlank(before)) return true;
  if (IsOneOf(after, ClosingMarks) || IsOneOf(before, OpeningMarks)) return false;
  if (before >= FirstClusterCode && after >= FirstClusterCode) return true;
  return before == '-' || IsIdeographic(before) || IsIdeographic(after);
}

// Japanese has no spaces. These hiragana show where words begin and end: "o" and "go" are polite prefixes;
// "ni", "ha" and "de" are usually particles, which end a word, unless one of the last group follows.
constexpr std::u32string_view PolitePrefixes = U"おご", Particles = U"にはで";
constexpr std::u32string_view ParticleContinuations = U"はもとのにがをへでかしすき";

// Preferred places for line breaks, from the worst to the best.
enum BreakQuality {
  AnyBreak,       // wherever a line may end
  AfterWord,      // not within a Japanese word
  AfterClause,    // after a part of a sentence
  AfterSentence,  // after a whole sentence
};

struct LineBreaker {
  std::span<const Letter> Letters;
  TextBox Box;
  bool IsJapanese;
  float Limit;                  // maximum width of a line at the current size; 0 for no limit
  int BreakQuality = AnyBreak;  // quality to aim for
  std::vector<TextLayout::Line> Lines{};
  int BreakPenalty = 0;  // how far the line ends fall short of `BreakQuality`, summed over all lines
  int BrokenWords = 0;   // number of lines that end within a word
  bool Fits = true;

  float WidthOf(size_t begin, size_t i) const {
    const Letter& letter = Letters[i];
    return letter.Size * (letter.Advance + (i > begin ? letter.Kerning : 0)) + Box.Spacing;
  }

  // Whether a line may end before this letter. After a hyphen, at least four letters must follow: not
  // "Touche-|les".
  bool CanBreakBefore(size_t i) const {
    if (!CanBreak(Letters[i - 1].Code, Letters[i].Code)) return false;
    if (Letters[i - 1].Code != '-') return true;
    constexpr size_t minLetters = 4;
    for (size_t next = i; next < i + minLetters; ++next)
      if (next >= Letters.size() || !IsLetter(Letters[next].Code)) return false;
    return true;
  }

  // Whether a line break here would split a Japanese word. A word begins with a kanji, a katakana or a polite
  // prefix, and ends after the hiragana that follow, or after a particle.
  bool IsWithinWord(size_t i) const {
    const char32_t before = Letters[i - 1].Code, after = Letters[i].Code;
    if (!IsJapanese || IsBlank(before) || IsOneOf(before, ClauseEnds) || IsOneOf(after, OpeningMarks))
      return false;
    if (IsHiragana(after)) return !IsPolitePrefix(i) && !IsParticle(i - 1);
    return !IsHiragana(before) || IsPolitePrefix(i - 1);
  }

  bool IsPolitePrefix(size_t i) const {
    return IsOneOf(Letters[i].Code, PolitePrefixes) && i + 1 < Letters.size() &&
           !IsHiragana(Letters[i + 1].Code);
  }

  // Whether this letter, which isn't the last one, is a particle.
  bool IsParticle(size_t i) const {
    if (Letters[i].Code == U'を') return true;
    return i > 0 && IsOneOf(Letters[i].Code, Particles) && !IsHiragana(Letters[i - 1].Code) &&
           !IsOneOf(Letters[i + 1].Code, ParticleContinuations);
  }

  // Returns the quality of a line break before this letter, where a line may end.
  int QualityBefore(size_t i) const {
    const char32_t before = Letters[i - 1].Code;
    if (IsOneOf(before, SentenceEnds)) return AfterSentence;
    if (IsOneOf(before, ClauseEnds)) return AfterClause;
    return IsWithinWord(i) ? AnyBreak : AfterWord;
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
    for (size_t i = begin; i < Letters.size(); ++i) {
      if (Letters[i].Code == '\n') {
        Add(begin, i);
        return i + 1;
      }
      if (i > begin && CanBreakBefore(i))
        for (int quality = QualityBefore(i); quality >= AnyBreak; --quality) breaks[quality] = i;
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
    while (quality > AnyBreak && breaks[size_t(quality)] == begin) --quality;
    BreakPenalty += BreakQuality - quality;
    if (quality == AnyBreak && breaks[AnyBreak] != breaks[AfterWord]) ++BrokenWords;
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
  LineBreaker other{breaker.Letters, breaker.Box, breaker.IsJapanese, limit, quality};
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
                       int minQuality = AnyBreak) {
  const bool isJapanese = std::ranges::any_of(letters, IsHiragana, &Letter::Code);
  LineBreaker breaker{letters, box, isJapanese, box.Width / size, minQuality};
  breaker.Run();
  if (!breaker.Fits || breaker.Lines.size() < 2 || !box.Width) return breaker;
  for (int quality = AfterSentence; quality > minQuality; --quality)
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
  LineBreaker withMoreLines = BreakLines(breaker.Letters, breaker.Box, size, AfterWord);
  if (withMoreLines.Fits && withMoreLines.BrokenWords < breaker.BrokenWords)
    breaker = std::move(withMoreLines);
}

// Whether a character has no direction of its own, such as a space or a digit, and follows the words around
// it.
bool HasNoDirection(char32_t c) { return IsBlank(c) || (c > ' ' && c < 'A'); }

// Reverses the order of Arabic or Hebrew words, each of which is one `Letter`. Numbers between them keep the
// order of their digits.
void ReverseWords(std::span<size_t> order, std::span<const Letter> letters) {
  const auto isDigitOrMark = [&](size_t i) {  // there are no other letters between such words
    return !IsRightToLeft(letters[i].Code) && !IsBlank(letters[i].Code);
  };
  std::ranges::reverse(order);
  auto first = std::ranges::find_if(order, isDigitOrMark);
  while (first != order.end()) {
    const auto last = std::find_if_not(first, order.end(), isDigitOrMark);
    std::reverse(first, last);
    first = std::find_if(last, order.end(), isDigitOrMark);
  }
}

// Returns the indices of a line's letters, sorted by their position from left to right. An Arabic or Hebrew
// word is stored as one `Letter` (see text_clusters.h), so only the order of the words is reversed.
std::vector<size_t> VisualOrder(std::span<const Letter> letters, const TextLayout::Line& line) {
  std::vector<size_t> order(line.End - line.Begin);
  std::iota(order.begin(), order.end(), line.Begin);
  const auto runsLeft = [&](size_t i) { return IsRightToLeft(letters[i].Code); };
  const auto canBeBetween = [&](size_t i) { return HasNoDirection(letters[i].Code); };
  auto first = std::ranges::find_if(order, runsLeft);
  while (first != order.end()) {
    // The part from the first to the last word that runs from right to left.
    auto last = first + 1;
    for (auto i = last; i != order.end() && (runsLeft(*i) || canBeBetween(*i)); ++i)
      if (runsLeft(*i)) last = i + 1;
    ReverseWords({first, last}, letters);
    first = std::find_if(last, order.end(), runsLeft);
  }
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
    for (const size_t index : VisualOrder(letters, line)) {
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

std::vector<Letter> ReadMarkup(std::string_view text) {
  std::vector<Letter> letters;
  std::vector<TagStyle> styles(1);
  for (size_t at = 0; at < text.size();) {
    if (text[at] == '<')
      if (const size_t length = ReadTag(text.substr(at), styles)) {
        at += length;
        continue;
      }
    letters.push_back({NextLetter(text, at), styles.back().Size, styles.back().Color});
  }
  return letters;
}

std::vector<Letter> ReadPlain(std::string_view text) {
  std::vector<Letter> letters;
  for (size_t at = 0; at < text.size();) letters.push_back({NextLetter(text, at)});
  return letters;
}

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
