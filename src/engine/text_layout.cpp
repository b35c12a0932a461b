#include "engine/text_layout.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "engine/make_enum_names.h"
#include "engine/text_clusters.h"

namespace engine {
namespace {

constexpr float SizeStep = 0.025f;
// Smallest factor by which a Japanese text is shrunk to avoid breaking a word.
constexpr float MinSizeForWholeWords = 0.85f;

struct TagStyle {
  float Size = 1;
  std::optional<Color> Color{};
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

struct LineBreaker {
  std::span<const Letter> Letters;
  const TextBox& Box;
  bool IsJapanese;
  float Limit;  // maximum width of a line at the current size
  // Preferred places for line breaks. 0: wherever a line may end; 1: after a Japanese word; 2: after a part
  // of a sentence; 3: after a whole sentence.
  int BreakQuality = 0;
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

  // Whether a line break here would split a Japanese word. There are no spaces, so words are recognised by
  // their letters: a word begins with a kanji, a katakana or a polite prefix, and ends after the hiragana
  // that follow, or after a particle.
  bool IsWithinWord(size_t i) const {
    const char32_t before = Letters[i - 1].Code, after = Letters[i].Code;
    if (!IsJapanese || IsBlank(before) || IsOneOf(before, ClauseEnds) || IsOneOf(after, OpeningMarks))
      return false;
    const auto isPolite = [&](size_t at) {
      return IsOneOf(Letters[at].Code, U"おご") && at + 1 < Letters.size() &&
             !IsHiragana(Letters[at + 1].Code);
    };
    const bool isParticle =
        before == U'を' || (i > 1 && IsOneOf(before, U"にはで") && !IsHiragana(Letters[i - 2].Code) &&
                            !IsOneOf(after, U"はもとのにがをへでかしすき"));
    if (IsHiragana(after)) return !isPolite(i) && !isParticle;
    return !IsHiragana(before) || isPolite(i - 1);
  }

  // Adds a line without the spaces at its end.
  void Add(size_t begin, size_t end) {
    while (end > begin && IsBlank(Letters[end - 1].Code)) --end;
    float width = end > begin ? -Box.Spacing : 0;
    for (size_t i = begin; i < end; ++i) width += WidthOf(begin, i);
    Lines.push_back({begin, end, width});
    if (Limit && width > Limit * 1.0001f) Fits = false;
  }

  // Adds the line that starts at `begin`. Returns the start of the next one.
  size_t AddNextLine(size_t begin) {
    const bool wraps = Limit && Box.Lines != 1;
    float width = -Box.Spacing;
    // Positions of the last possible line breaks, one for each value of `BreakQuality`.
    size_t breaks[] = {begin, begin, begin, begin};
    for (size_t i = begin; i < Letters.size(); ++i) {
      if (Letters[i].Code == '\n') {
        Add(begin, i);
        return i + 1;
      }
      if (i > begin && CanBreakBefore(i)) {
        breaks[0] = i;
        if (!IsWithinWord(i)) breaks[1] = i;
        if (IsOneOf(Letters[i - 1].Code, ClauseEnds)) breaks[2] = i;
        if (IsOneOf(Letters[i - 1].Code, SentenceEnds)) breaks[3] = i;
      }
      width += WidthOf(begin, i);
      if (!wraps || width <= Limit * 1.0001f || IsBlank(Letters[i].Code) || i == begin) continue;
      int quality = BreakQuality;
      while (quality && breaks[quality] == begin) --quality;
      BreakPenalty += BreakQuality - quality;
      BrokenWords += quality == 0 && breaks[0] != breaks[1];
      size_t end = breaks[quality];
      if (end == begin) Fits = false, end = i;  // a single word is longer than the line
      Add(begin, end);
      return end;
    }
    Add(begin, Letters.size());
    return Letters.size();
  }

  void CutLongLines() {
    for (TextLayout::Line& line : Lines)
      while (Limit && line.Width > Limit * 1.0001f && line.End > line.Begin + 1)
        line.Width -= WidthOf(line.Begin, --line.End);
  }

  void Run() {
    size_t next = 0;
    while (next < Letters.size()) next = AddNextLine(next);
    if (Box.Lines && Lines.size() > size_t(Box.Lines)) Fits = false;
  }
};

// Breaks the text again, with another maximum width and another `BreakQuality`. Keeps the new lines only if
// they are at least as good as the old ones; otherwise returns false.
bool TryToImprove(LineBreaker& breaker, float limit, int quality) {
  LineBreaker other{breaker.Letters, breaker.Box, breaker.IsJapanese, limit, quality};
  other.Run();
  if (!other.Fits || other.Lines.size() > breaker.Lines.size()) return false;
  if (quality == breaker.BreakQuality && other.BreakPenalty > breaker.BreakPenalty) return false;
  breaker.Limit = limit;
  breaker.BreakQuality = quality;
  breaker.BreakPenalty = other.BreakPenalty;
  breaker.BrokenWords = other.BrokenWords;
  breaker.Lines = std::move(other.Lines);
  return true;
}

// Finds the narrowest box with the same number of lines. The lines then have about the same length, and the
// last one doesn't consist of a single short word.
void Balance(LineBreaker& breaker) {
  for (float step = breaker.Limit / 2, minStep = step / 100; step > minStep; step /= 2)
    TryToImprove(breaker, breaker.Limit - step, breaker.BreakQuality);
}

// Breaks the text into lines at this size. First finds the smallest number of lines, and then moves the
// breaks to better places without adding lines. `minQuality`: lowest `BreakQuality` to aim for; 1 avoids
// breaks within words, even if that takes more lines.
LineBreaker BreakLines(std::span<const Letter> letters, const TextBox& box, float size, int minQuality = 0) {
  const bool isJapanese = std::ranges::any_of(letters, IsHiragana, &Letter::Code);
  LineBreaker breaker{letters, box, isJapanese, box.Width / size, minQuality};
  breaker.Run();
  if (!breaker.Fits || breaker.Lines.size() < 2 || !box.Width) return breaker;
  for (int quality = 3; quality > minQuality && !TryToImprove(breaker, breaker.Limit, quality);) --quality;
  if (box.Align == Align::Center) Balance(breaker);
  return breaker;
}

// Shrinks the text to the largest size at which no word is broken. If there is no such size, adds lines to
// keep words whole.
void AvoidBrokenWords(LineBreaker& breaker, float& size, float smallest) {
  for (float smallerSize = size - SizeStep; smallerSize >= smallest; smallerSize -= SizeStep) {
    LineBreaker whole = BreakLines(breaker.Letters, breaker.Box, smallerSize);
    if (!whole.Fits || whole.BrokenWords) continue;
    size = smallerSize;
    breaker.Lines = std::move(whole.Lines);
    return;
  }
  LineBreaker withMoreLines = BreakLines(breaker.Letters, breaker.Box, size, 1);
  if (withMoreLines.Fits && withMoreLines.BrokenWords < breaker.BrokenWords)
    breaker.Lines = std::move(withMoreLines.Lines);
}

// Whether a character has no direction of its own, such as a space or a digit, and follows the words around
// it.
bool HasNoDirection(char32_t c) { return IsBlank(c) || (c > ' ' && c < 'A'); }

// Returns the indices of a line's letters, sorted by their position from left to right. An Arabic or Hebrew
// word is stored as one `Letter` (see text_clusters.h), so only the order of the words is reversed. Numbers
// between them keep the order of their digits.
std::vector<size_t> VisualOrder(std::span<const Letter> letters, const TextLayout::Line& line) {
  std::vector<size_t> order(line.End - line.Begin);
  std::iota(order.begin(), order.end(), line.Begin);
  const auto runsLeft = [&](size_t i) { return IsRightToLeft(letters[i].Code); };
  const auto isNumber = [&](size_t i) { return !runsLeft(i) && !IsBlank(letters[i].Code); };
  for (auto first = order.begin(); (first = std::find_if(first, order.end(), runsLeft)) != order.end();) {
    auto last = first + 1;
    for (auto i = last; i != order.end() && (runsLeft(*i) || HasNoDirection(letters[*i].Code)); ++i)
      if (runsLeft(*i)) last = i + 1;
    std::reverse(first, last);
    while ((first = std::find_if(first, last, isNumber)) != last) {
      const auto end = std::find_if_not(first, last, isNumber);
      std::reverse(first, end);
      first = end;
    }
  }
  return order;
}

}  // namespace

ValueNames EnumNames(Align) { return Names<Align, 3>(); }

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

bool CanBreak(char32_t before, char32_t after) {
  if (IsBlank(after) || IsOneOf(before, NoBreakCharacters) || IsOneOf(after, NoBreakCharacters)) return false;
  if (IsBlank(before)) return true;
  if (IsOneOf(after, ClosingMarks) || IsOneOf(before, OpeningMarks)) return false;
  if (before >= FirstClusterCode && after >= FirstClusterCode) return true;
  return before == '-' || IsIdeographic(before) || IsIdeographic(after);
}

TextLayout LayOut(std::span<const Letter> letters, const TextBox& box) {
  TextLayout layout;
  const float smallest = std::min(box.MinScale, 1.0f);
  for (float size = 1;; size -= SizeStep) {
    layout.Size = std::max(size, smallest);
    LineBreaker breaker = BreakLines(letters, box, layout.Size);
    if (breaker.Fits && breaker.BrokenWords)
      AvoidBrokenWords(breaker, layout.Size, std::max(smallest, MinSizeForWholeWords));
    if (box.CutsLongLines && layout.Size <= box.MinScale) breaker.CutLongLines();
    layout.Lines = std::move(breaker.Lines);
    if (breaker.Fits || layout.Size <= box.MinScale) break;
  }
  if (box.Lines && layout.Lines.size() > size_t(box.Lines)) {
    const auto tooMany = std::ptrdiff_t(layout.Lines.size()) - box.Lines;
    const auto first = box.LastLines ? layout.Lines.begin() : layout.Lines.end() - tooMany;
    layout.Lines.erase(first, first + tooMany);
  }

  layout.Positions.resize(letters.size());
  const float middle = box.FromTop ? 0 : float(layout.Lines.size() - 1) * box.LineHeight / 2;
  for (size_t i = 0; i < layout.Lines.size(); ++i) {
    TextLayout::Line& line = layout.Lines[i];
    float x = box.Align == Align::Left ? 0 : box.Align == Align::Right ? -line.Width : -line.Width / 2;
    const float y = middle - float(i) * box.LineHeight - HalfCapitalHeight;
    for (const size_t l : VisualOrder(letters, line)) {
      const Letter& letter = letters[l];
      if (l > line.Begin) x += letter.Size * letter.Kerning;
      layout.Positions[l] = Vec2(x, y) * layout.Size;
      x += letter.Size * letter.Advance + box.Spacing;
    }
    line.Width *= layout.Size;
    layout.Width = std::max(layout.Width, line.Width);
  }
  return layout;
}

}  // namespace engine
