#include "engine/text_clusters.h"

#include <deque>
#include <optional>
#include <unordered_map>

#include "engine/utf8.h"

namespace engine {
namespace {

// Maximum number of characters in a word that is drawn as a single glyph. Longer words are split, so that
// lines can be wrapped inside them and no glyph gets too wide.
constexpr int MaxWordLength = 24;

constexpr struct {
  char32_t First, Last;
  engine::Script Script;
} ranges[] = {
    {0x590, 0x5FF, Script::Hebrew},   {0x600, 0x6FF, Script::Arabic},     {0x750, 0x77F, Script::Arabic},
    {0x8A0, 0x8FF, Script::Arabic},   {0x900, 0x97F, Script::Devanagari}, {0xE00, 0xE7F, Script::Thai},
    {0x2300, 0x23FF, Script::Emoji},  {0x2600, 0x27BF, Script::Emoji},    {0x2B00, 0x2BFF, Script::Emoji},
    {0xFB1D, 0xFB4F, Script::Hebrew}, {0xFB50, 0xFDFF, Script::Arabic},   {0xFE70, 0xFEFC, Script::Arabic},
    {0x1F000, 0x1FAFF, Script::Emoji}};

std::optional<Script> ScriptOf(char32_t code) {
  for (const auto& range : ranges)
    if (code >= range.First && code <= range.Last) return range.Script;
  return {};
}

// Whether this is an Arabic digit. Unlike Arabic words, numbers run from left to right.
bool IsArabicDigit(char32_t code) {
  return (code >= 0x660 && code <= 0x669) || (code >= 0x6F0 && code <= 0x6F9);
}

// Whether this is an Arabic presentation form: a letter, a word or a whole sentence with a fixed shape, which
// doesn't join with its neighbours.
bool IsPresentationForm(char32_t code) { return code >= 0xFB50 && code <= 0xFEFC; }

// Whether a character contains a mark that turns plain text into an emoji, for example a digit into a keycap.
bool IsEmojiStyle(std::string_view character) {
  return character.find("\uFE0F") != character.npos || character.find("\u20E3") != character.npos;
}

std::deque<TextCluster>& Clusters() {
  static std::deque<TextCluster> clusters;
  return clusters;
}

char32_t ClusterCode(Script script, std::string text) {
  static std::unordered_map<std::string, char32_t> numbers;
  const auto [entry, isNew] = numbers.try_emplace(text, FirstClusterCode + char32_t(Clusters().size()));
  if (isNew) Clusters().push_back({script, std::move(text)});
  return entry->second;
}

// Keeps at most three combining marks per letter. A taller stack of marks would cover the lines around it.
std::string LimitMarks(std::string_view text) {
  constexpr int maxMarks = 3;
  std::string drawn;
  for (size_t at = 0, begin = 0, marks = 0; at < text.size(); begin = at) {
    marks = IsCombiningMark(NextCodePoint(text, at)) ? marks + 1 : 0;
    if (marks <= maxMarks) drawn += text.substr(begin, at - begin);
  }
  return drawn;
}

char32_t CodeAt(std::string_view text, size_t at) { return NextCodePoint(text, at); }

size_t WordEnd(std::string_view text, size_t at, Script script) {
  size_t end = CharacterEnd(text, at);
  const char32_t first = CodeAt(text, at);
  if (script == Script::Thai || IsArabicDigit(first) || IsPresentationForm(first)) return end;
  for (int count = 1; count < MaxWordLength && end < text.size(); ++count) {
    const char32_t next = CodeAt(text, end);
    if (ScriptOf(next) != script || IsArabicDigit(next) || IsPresentationForm(next)) break;
    end = CharacterEnd(text, end);
  }
  return end;
}

}  // namespace

char32_t NextLetter(std::string_view text, size_t& at) {
  const size_t begin = at;
  const char32_t code = NextCodePoint(text, at);
  const bool followedByPlain = at >= text.size() || uint8_t(text[at]) < 0x80;
  if (code < 0x80 && followedByPlain) return code;
  std::optional<Script> script = ScriptOf(code);
  const size_t character = CharacterEnd(text, begin);
  if (!script && IsEmojiStyle(text.substr(begin, character - begin))) script = Script::Emoji;
  if (!script) return code;
  if (script == Script::Emoji) {
    at = character;
    return ClusterCode(*script, std::string(text.substr(begin, at - begin)));
  }
  at = WordEnd(text, begin, *script);
  return ClusterCode(*script, LimitMarks(text.substr(begin, at - begin)));
}

const TextCluster& GetTextCluster(char32_t letter) { return Clusters()[letter - FirstClusterCode]; }

bool IsRightToLeft(char32_t letter) {
  if (letter < FirstClusterCode) return false;
  const TextCluster& whole = GetTextCluster(letter);
  return whole.Script <= Script::Hebrew && !IsArabicDigit(CodeAt(whole.Text, 0));
}

}  // namespace engine
