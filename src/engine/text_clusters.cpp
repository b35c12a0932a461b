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
  std::string limited;
  int marks = 0;
  size_t at = 0;
  while (at < text.size()) {
    const size_t begin = at;
    marks = IsCombiningMark(NextCodePoint(text, at)) ? marks + 1 : 0;
    if (marks <= maxMarks) limited += text.substr(begin, at - begin);
  }
  return limited;
}

char32_t CodeAt(std::string_view text, size_t at) { return NextCodePoint(text, at); }

// Returns the end of the cluster that begins at the byte `at`: usually a word.
size_t ClusterEnd(std::string_view text, size_t at, Script script) {
  size_t end = CharacterEnd(text, at);
  // Thai letters and presentation forms don't join with their neighbours. Arabic digits may not, because a
  // number runs from left to right.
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

// Most letters are returned as they are. Letters of some scripts, and emoji, become clusters, which get codes
// beyond the range of Unicode.
char32_t NextLetter(std::string_view text, size_t& at) {
  const size_t begin = at;
  const char32_t code = NextCodePoint(text, at);
  const bool isBeforeAscii = at >= text.size() || uint8_t(text[at]) < 0x80;
  if (code < 0x80 && isBeforeAscii) return code;  // the most common case: no mark can follow
  std::optional<Script> script = ScriptOf(code);
  const size_t characterEnd = CharacterEnd(text, begin);
  if (!script && IsEmojiStyle(text.substr(begin, characterEnd - begin))) script = Script::Emoji;
  if (!script) return code;
  at = script == Script::Emoji ? characterEnd : ClusterEnd(text, begin, *script);
  const std::string_view cluster = text.substr(begin, at - begin);
  return ClusterCode(*script, script == Script::Emoji ? std::string(cluster) : LimitMarks(cluster));
}

const TextCluster& GetTextCluster(char32_t letter) { return Clusters()[letter - FirstClusterCode]; }

bool IsRightToLeft(char32_t letter) {
  if (letter < FirstClusterCode) return false;
  const TextCluster& cluster = GetTextCluster(letter);
  return cluster.Script <= Script::Hebrew && !IsArabicDigit(CodeAt(cluster.Text, 0));
}

}  // namespace engine
