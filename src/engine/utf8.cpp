#include "engine/utf8.h"

#include <algorithm>
#include <iterator>

namespace engine {
namespace {

constexpr struct {
  char32_t First, Last;
} combiningMarks[] = {{0x300, 0x36F},     {0x483, 0x489},    {0x591, 0x5BD},   {0x5BF, 0x5BF},
                      {0x5C1, 0x5C2},     {0x5C4, 0x5C5},    {0x610, 0x61A},   {0x64B, 0x65F},
                      {0x670, 0x670},     {0x6D6, 0x6DC},    {0x6DF, 0x6E4},   {0x900, 0x903},
                      {0x93A, 0x93C},     {0x93E, 0x94F},    {0xE31, 0xE31},   {0xE34, 0xE3A},
                      {0xE47, 0xE4E},     {0x1AB0, 0x1AFF},  {0x1DC0, 0x1DFF}, {0x20D0, 0x20FF},
                      {0x3099, 0x309A},   {0xFE00, 0xFE0F},  {0xFE20, 0xFE2F}, {0x1F3FB, 0x1F3FF},
                      {0xE0020, 0xE007F}, {0xE0100, 0xE01EF}};

// Zero-width joiner. It joins two emoji into one. Between letters, it only affects their shape.
constexpr char32_t ZeroWidthJoiner = 0x200D;
// Maximum number of code points in a character; the longest emoji has ten. Without a limit, a single
// character could be as long as a whole text, and its glyph could be enormous.
constexpr int MaxCodePoints = 16;

// Whether the code point can be joined with others into one emoji. This includes some arrows.
bool IsEmoji(char32_t c) {
  return (c >= 0x2190 && c < 0x2200) || (c >= 0x2300 && c < 0x2400) || (c >= 0x2600 && c < 0x27C0) ||
         (c >= 0x2B00 && c < 0x2C00) || (c >= 0x1F000 && c < 0x1FB00);
}

bool IsRegionalIndicator(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }

// Knows the Latin and Cyrillic letters. The other scripts in the game's languages have no upper case.
char32_t LowerCaseCodePoint(char32_t c) {
  const auto isWithin = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  const bool isLatin = isWithin('A', 'Z') || (isWithin(0xC0, 0xDE) && c != 0xD7);  // D7 isn't a letter
  const bool isCyrillic = isWithin(0x410, 0x42F);
  if (isLatin || isCyrillic) return c + 32;
  if (isWithin(0x400, 0x40F)) return c + 80;  // more Cyrillic letters
  if (c == 0x130) return 'i';                 // the Turkish I with a dot
  if (c == 0x178) return 0xFF;                // Y with a diaeresis
  // In the other Latin letters, upper and lower case alternate. The upper-case ones are odd in the first two
  // ranges, and even everywhere else.
  if (isWithin(0x139, 0x148) || isWithin(0x179, 0x17E)) return c + c % 2;
  return isWithin(0x100, 0x177) && c != 0x138 ? c | 1 : c;
}

// Returns how many bytes follow the first byte of a character; 0 if no character beyond ASCII begins with it.
int CountContinuationBytes(unsigned first) {
  if (first >= 0xC2 && first < 0xE0) return 1;
  if (first >= 0xE0 && first < 0xF0) return 2;
  return first >= 0xF0 && first < 0xF5 ? 3 : 0;
}

bool IsControlOrLineBreak(char32_t c) {
  return c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;
}

}  // namespace

char32_t NextCodePoint(std::string_view text, size_t& at) {
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0u; };
  const unsigned first = byte(at++);
  if (first < 0x80) return first;
  const int continuationBytes = CountContinuationBytes(first);
  if (!continuationBytes) return ReplacementCharacter;
  char32_t code = first & (0x3Fu >> continuationBytes);
  for (int i = 0; i < continuationBytes; ++i) {
    if ((byte(at + i) & 0xC0) != 0x80) return ReplacementCharacter;
    code = code << 6 | (byte(at + i) & 0x3F);
  }
  constexpr char32_t minCode[] = {0, 0x80, 0x800, 0x10000};  // for each number of continuation bytes
  const bool isSurrogate = code >= 0xD800 && code < 0xE000;
  if (code < minCode[continuationBytes] || code > 0x10FFFF || isSurrogate) return ReplacementCharacter;
  at += continuationBytes;
  return code;
}

void AppendCodePoint(std::string& text, char32_t code) {
  if (code < 0x80) {
    text += char(code);
    return;
  }
  // The first byte begins with as many ones as there are bytes. Each continuation byte has six bits of the
  // code.
  const int continuationBytes = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  const unsigned lengthBits = 0xFF00 >> (continuationBytes + 1) & 0xFF;
  text += char(lengthBits | code >> 6 * continuationBytes);
  for (int i = continuationBytes - 1; i >= 0; --i) text += char(0x80 | (code >> 6 * i & 0x3F));
}

std::string LowerCaseUtf8(std::string_view text) {
  std::string lower;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t code = NextCodePoint(text, at);
    if (const char32_t letter = LowerCaseCodePoint(code); letter != code)
      AppendCodePoint(lower, letter);
    else
      lower += text.substr(begin, at - begin);
  }
  return lower;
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

bool IsCombiningMark(char32_t c) {
  return std::any_of(std::begin(combiningMarks), std::end(combiningMarks),
                     [c](const auto& range) { return c >= range.First && c <= range.Last; });
}

bool IsInvisible(char32_t c) {
  return c < 0x20 || c == 0xAD || (c >= 0x300 && c < 0x370) || c == 0x61C || (c >= 0x180B && c < 0x1810) ||
         (c >= 0x200B && c < 0x2010) || (c >= 0x2028 && c < 0x202F) || (c >= 0x2060 && c < 0x2070) ||
         (c >= 0xFE00 && c < 0xFE10) || c == 0xFEFF || (c >= 0x1F3FB && c < 0x1F400) || c >= 0xE0000;
}

size_t CharacterEnd(std::string_view text, size_t at) {
  const char32_t first = NextCodePoint(text, at);
  const bool isEmoji = IsEmoji(first);
  bool isHalfFlag = IsRegionalIndicator(first);  // a flag consists of two regional indicators
  bool isJoinerBefore = false;
  for (int codes = 1; codes < MaxCodePoints && at < text.size(); ++codes) {
    size_t next = at;
    const char32_t code = NextCodePoint(text, next);
    const bool completesFlag = isHalfFlag && IsRegionalIndicator(code);
    const bool isJoinedEmoji = isJoinerBefore && IsEmoji(code);
    const bool belongsToCharacter =
        code == ZeroWidthJoiner || IsCombiningMark(code) || completesFlag || isJoinedEmoji;
    if (!belongsToCharacter) break;
    if (completesFlag) isHalfFlag = false;
    isJoinerBefore = isEmoji && code == ZeroWidthJoiner;
    at = next;
  }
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
