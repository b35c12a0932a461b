#include "engine/utf8.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utf8.h>

#include "engine/text_breaks.h"

namespace engine {
namespace {

// Maximum number of code points in a character; the longest emoji has ten. Without a limit, a single
// character could be as long as a whole text, and its glyph could be enormous.
constexpr int MaxCodePoints = 16;

int BreakClass(char32_t code) { return u_getIntPropertyValue(UChar32(code), UCHAR_GRAPHEME_CLUSTER_BREAK); }

// Whether the code point is a character of its own, unless there is a mark or a joiner beside it.
bool IsOrdinary(char32_t code) { return (code >= ' ' && code < 0x80) || BreakClass(code) == U_GCB_OTHER; }

bool IsControlOrLineBreak(char32_t code) {
  return U_GET_GC_MASK(code) & (U_GC_CC_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK);
}

}  // namespace

char32_t NextCodePoint(std::string_view text, size_t& at) {
  UChar32 code = 0;
  U8_NEXT_OR_FFFD(text.data(), at, text.size(), code);
  return char32_t(code);
}

void AppendCodePoint(std::string& text, char32_t code) {
  char bytes[U8_MAX_LENGTH];
  size_t length = 0;
  U8_APPEND_UNSAFE(bytes, length, code);
  text.append(bytes, length);
}

std::string LowerCaseUtf8(std::string_view text) {
  std::string lower;
  for (size_t at = 0; at < text.size();)
    AppendCodePoint(lower, char32_t(u_tolower(UChar32(NextCodePoint(text, at)))));
  return lower;
}

// Separates the accents from their letters. An accent has a higher code than any letter from A to Z. ICU's
// Collator would know the alphabet of each language, but phones would need another library and 2 MB of data.
std::string SortKey(std::string_view text) {
  UErrorCode error = U_ZERO_ERROR;
  const auto letters = icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
  std::string key;
  icu::Normalizer2::getNFDInstance(error)->normalize(letters, error).toUTF8String(key);
  return LowerCaseUtf8(key);
}

std::string ToSingleLine(std::string_view text) {
  std::string line;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t code = NextCodePoint(text, at);
    if (IsControlOrLineBreak(code))
      line += ' ';
    else if (code != ReplacementCharacter)
      line += text.substr(begin, at - begin);
  }
  return line;
}

bool IsInvisible(char32_t letter) {
  const auto code = UChar32(letter);
  UErrorCode error = U_ZERO_ERROR;
  const bool isJapaneseMark = code == 0x3099 || code == 0x309A;  // also drawn on its own, beside the letter
  // Marks that combine with letters of any script, such as accents, inherit the script of the letter.
  return IsControlOrLineBreak(letter) || u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) ||
         u_hasBinaryProperty(code, UCHAR_EMOJI_MODIFIER) ||
         (uscript_getScript(code, &error) == USCRIPT_INHERITED && !isJapaneseMark);
}

size_t CharacterEnd(std::string_view text, size_t at) {
  size_t next = at;
  const char32_t first = NextCodePoint(text, next);
  const size_t second = next;
  if (next >= text.size() || (IsOrdinary(first) && IsOrdinary(NextCodePoint(text, next)))) return second;
  // Unicode joins a few signs, such as the Arabic number sign, with any letter after them. No typeface can
  // draw both together, so the letter would be hidden.
  if (BreakClass(first) == U_GCB_PREPEND) return second;

  icu::UnicodeString start;
  next = at;
  for (int i = 0; i < MaxCodePoints && next < text.size(); ++i)
    start.append(UChar32(NextCodePoint(text, next)));
  const int32_t end = ubrk_next(FindBreaks<UBRK_CHARACTER>(start));
  for (int codes = start.countChar32(0, end); codes > 0; --codes) NextCodePoint(text, at);
  return at;
}

std::string_view TruncateText(std::string_view text, int count) {
  size_t end = 0;
  for (size_t at = 0; at < text.size(); end = at)
    for (const size_t next = CharacterEnd(text, at); at < next; NextCodePoint(text, at))
      if (count-- == 0) return text.substr(0, end);
  return text;
}

}  // namespace engine
