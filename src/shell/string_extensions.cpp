#include "shell/string_extensions.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/utf8.h"

namespace game {
namespace {

// Characters that are allowed in names, besides ASCII letters, digits and those of IsCyrillicOrCjk.
constexpr std::u32string_view allowedCharacters =
    U" !$%&'()+,-./"
    U":;=?@\\_`~"
    U"¡ÀÁÂÃÄÇÈÉÊËÌÍÎÏÑÒÓÔÕÖÙÚÛÜßàáâãäçèéêëìíîïñòóôõöùúûüÿčĞğİıŒœŞşŸ₩"
    U"₽";

constexpr bool IsLowerOrDigit(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); }
constexpr bool IsLetterOrDigit(char32_t c) { return IsLowerOrDigit(c) || (c >= 'A' && c <= 'Z'); }

// Returns false for Korean letters.
constexpr bool IsCyrillicOrCjk(char32_t c) {
  return (c >= U'А' && c <= U'я') || c == U'Ё' || c == U'ё' || (c >= U'ぁ' && c <= U'ヿ') || c == U'々' ||
         (c >= 0x4E00 && c <= 0x9FFF);
}

constexpr bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

// Returns the length of the tag or comment at the beginning of the text, or 0 if there is none.
size_t TagLength(std::string_view text) {
  if (text.starts_with("<!--")) {
    const size_t end = text.find("-->", 4);
    return end == text.npos ? 0 : end + 3;
  }
  const size_t name = text.starts_with("</") ? 2 : 1;
  if (!text.starts_with('<') || name >= text.size() || text[name] < 'a' || text[name] > 'z') return 0;
  const size_t end = text.find_first_of("<>", name);
  return end == text.npos || text[end] == '<' ? 0 : end + 1;
}

// Whether the character may come before the "@" of an e-mail address.
bool IsEmailNameCharacter(char c) {
  return IsLowerOrDigit(uint8_t(c)) ||
         std::string_view("!#$%&'*+/=?^_`{|}~-").find(c) != std::string_view::npos;
}

// Whether the text begins with a name, a dot, and a letter or digit. The name must not begin or end with a
// hyphen.
bool StartsWithHostName(std::string_view text) {
  const auto isLowerOrDigit = [&](size_t i) { return i < text.size() && IsLowerOrDigit(uint8_t(text[i])); };
  size_t dot = 0;
  while (isLowerOrDigit(dot) || (dot < text.size() && text[dot] == '-')) ++dot;
  return isLowerOrDigit(0) && isLowerOrDigit(dot - 1) && dot < text.size() && text[dot] == '.' &&
         isLowerOrDigit(dot + 1);
}

}  // namespace

std::string StringExtensions::Printable(std::string_view text) {
  std::string clean;
  bool replaced = false;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t letter = engine::NextCodePoint(text, at);
    const bool shown = letter >= ' ' && letter != 0x7F && letter != engine::ReplacementCharacter;
    if (shown)
      clean += text.substr(begin, at - begin);
    else if (!replaced)
      clean += '?';
    replaced = !shown;
  }
  return clean;
}

std::string_view StringExtensions::TrimStart(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  return text;
}

std::vector<std::string_view> StringExtensions::Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (size_t begin = 0; begin <= text.size();) {
    const size_t end = std::min(text.find(separator, begin), text.size());
    parts.push_back(text.substr(begin, end - begin));
    begin = end + 1;
  }
  return parts;
}

std::string_view StringExtensions::Trim(std::string_view text) {
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return TrimStart(text);
}

std::string RegexLib::RemoveTags(std::string_view text) {
  std::string clean;
  for (size_t at = 0; at < text.size();) {
    if (const size_t length = TagLength(text.substr(at)))
      at += length;
    else
      clean += text[at++];
  }
  return clean;
}

std::string RegexLib::CleanLine(std::string_view text) {
  std::string clean;
  for (const char letter : RemoveTags(text)) {
    if (!IsBlank(letter))
      clean += letter;
    else if (!clean.empty() && clean.back() != ' ')
      clean += ' ';
  }
  return clean;
}

// Removes the characters that aren't allowed in names.
std::string RegexLib::GetAvailableCharacters(std::string_view text) {
  std::string clean;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const char32_t letter = engine::NextCodePoint(text, at);
    if (letter == U'‘' || letter == U'’')
      clean += '\'';
    else if (letter == ' ' && clean.ends_with(' '))
      continue;
    else if (IsLetterOrDigit(letter) || IsCyrillicOrCjk(letter) ||
             allowedCharacters.find(letter) != allowedCharacters.npos)
      clean += text.substr(begin, at - begin);
  }
  return clean;
}

int RegexLib::CountNameLetters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size();) {
    const char32_t letter = engine::NextCodePoint(text, at);
    if (engine::IsInvisible(letter)) continue;
    const bool isJapaneseOrChinese = letter >= U'々';  // names in these languages are short
    if (IsLetterOrDigit(letter) || IsCyrillicOrCjk(letter) || (letter >= U'À' && letter < 0x2000))
      count += isJapaneseOrChinese ? 2 : 1;
  }
  return count;
}

bool RegexLib::IsEmail(std::string_view written) {
  const std::string lower = engine::LowerCaseAscii(written);
  const std::string_view text = lower;
  for (size_t at = text.find('@'); at != text.npos; at = text.find('@', at + 1))
    if (at > 0 && IsEmailNameCharacter(text[at - 1]) && StartsWithHostName(text.substr(at + 1))) return true;
  return false;
}

}  // namespace game
