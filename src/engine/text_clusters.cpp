#include "engine/text_clusters.h"

#include <unicode/uchar.h>
#include <unicode/unorm2.h>
#include <unicode/uscript.h>

#include <deque>
#include <optional>
#include <unordered_map>

#include "engine/utf8.h"

namespace engine {
namespace {

// Maximum number of characters in a word that is drawn as a single glyph. Longer words are split, so that
// lines can be wrapped inside them and no glyph gets too wide.
constexpr int MaxWordLength = 24;

std::optional<Script> ScriptOf(char32_t code) {
  constexpr UScriptCode scripts[] = {USCRIPT_ARABIC, USCRIPT_HEBREW, USCRIPT_DEVANAGARI, USCRIPT_THAI};
  for (int i = 0; i < int(std::size(scripts)); ++i)
    if (uscript_hasScript(UChar32(code), scripts[i])) return Script(i);
  if (ublock_getCode(UChar32(code)) == UBLOCK_ARABIC) return Script::Arabic;  // signs such as ۝
  // Older symbols, such as © and digits, are only emoji if a mark says so.
  constexpr char32_t firstEmoji = 0x2300;
  if (code >= firstEmoji && u_hasBinaryProperty(UChar32(code), UCHAR_EMOJI)) return Script::Emoji;
  return {};
}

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
    marks = U_GET_GC_MASK(NextCodePoint(text, at)) & U_GC_M_MASK ? marks + 1 : 0;
    if (marks <= maxMarks) limited += text.substr(begin, at - begin);
  }
  return limited;
}

// Whether the character at the byte `at` joins with its neighbours in a word. Thai letters don't. Neither do
// digits and punctuation, which can run in another direction, nor presentation forms, each of which stands
// for a letter with a fixed shape, a word or a whole sentence.
bool IsJoining(std::string_view text, size_t at, Script script) {
  const char32_t code = NextCodePoint(text, at);
  return script != Script::Thai && ScriptOf(code) == script && u_isalpha(UChar32(code)) &&
         u_getIntPropertyValue(UChar32(code), UCHAR_DECOMPOSITION_TYPE) <= U_DT_CANONICAL;
}

// Returns the end of the cluster that begins at the byte `at`: usually a word.
size_t ClusterEnd(std::string_view text, size_t at, Script script) {
  size_t end = CharacterEnd(text, at);
  if (!IsJoining(text, at, script)) return end;
  for (int count = 1; count < MaxWordLength && end < text.size() && IsJoining(text, end, script); ++count)
    end = CharacterEnd(text, end);
  return end;
}

// Combines the letter with the accents at the byte `at`, as long as there is a single code point for both,
// and moves `at` past them. Skips other marks that are invisible on their own. Visible marks are drawn
// separately: the filter for bad words counts them as letters, so without them, a word that it has accepted
// could be a bad one.
char32_t AddAccents(char32_t letter, std::string_view text, size_t& at) {
  UErrorCode error = U_ZERO_ERROR;
  static const UNormalizer2* const normalizer = unorm2_getNFCInstance(&error);
  for (size_t next = at; at < text.size(); at = next) {
    const char32_t mark = NextCodePoint(text, next);
    const UChar32 composed = unorm2_composePair(normalizer, UChar32(letter), UChar32(mark));
    if (composed < 0 && !IsInvisible(mark)) break;
    if (composed >= 0) letter = char32_t(composed);
  }
  return letter;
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
  const size_t end = CharacterEnd(text, begin);
  const std::string_view character = text.substr(begin, end - begin);
  if (!script && IsEmojiStyle(character)) script = Script::Emoji;
  if (!script) return AddAccents(code, text.substr(0, end), at);
  at = end;
  if (script == Script::Emoji) return ClusterCode(*script, std::string(character));
  at = ClusterEnd(text, begin, *script);
  return ClusterCode(*script, LimitMarks(text.substr(begin, at - begin)));
}

const TextCluster& GetTextCluster(char32_t letter) { return Clusters()[letter - FirstClusterCode]; }

}  // namespace engine
