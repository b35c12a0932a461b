#include "social/bad_word_filter.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/format.h"
#include "engine/per_run.h"
#include "engine/text_clusters.h"
#include "engine/utf8.h"
#include "shell/log_manager.h"

namespace game {
namespace {

engine::PerRun<BadWordFilter> filter;

// Word list used for each language. Other languages have none.
constexpr std::pair<const char*, const char*> listsByLanguage[] = {
    {"en", "en"}, {"tr", "tr"},    {"it", "it"},     {"fr", "fr"},   {"de", "de"},  {"es", "es"},
    {"pt", "pt"}, {"pt-br", "pt"}, {"dflt", "dflt"}, {"ru", "dflt"}, {"ja", "dflt"}};

// A letter, and a pattern for the characters that people write instead of it.
struct LookAlike {
  char Letter;
  std::string_view Pattern;
};
constexpr LookAlike lookAlikes[] = {
    {'a', "[a @]"},        {'b', "[b I3 l3]"}, {'c', "(?:[c (]|[k])"}, {'e', "[e 3]"},
    {'f', "(?:[f]|(ph))"}, {'g', "[g 6]"},     {'i', "[i I l 1]"},     {'k', "(?:[c ( q]|[k])"},
    {'l', "[l 1]"},        {'o', "[o 0]"},     {'s', "[s $ 5]"},       {'t', "[t 7]"},
    {'u', "[u v]"},        {'v', "[v u]"},     {'w', "[w vv]"},        {'z', "[z 2]"}};

// Minimum lengths of words that are checked before sending a message and masked in received ones.
constexpr size_t MinCheckedLength = 2, MinMaskedLength = 3;

// Characters that are removed before words are compared. The last one is a space that is too narrow to be
// visible.
constexpr std::u32string_view ignoredCharacters = U"_+,-.!@#$%^&*();/|<>'\"\u200A";

// Characters that look like a space.
constexpr std::u32string_view spaceCharacters =
    U"\n\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u202F\u205F\u2800\u3000";

// Converts text into the form in which words are compared: in lower case, with plain spaces, and without
// characters that could hide a bad word.
std::string Normalize(std::string_view text) {
  const std::string small = engine::LowerCaseUtf8(text);
  std::string clean;
  for (size_t at = 0, begin = 0; at < small.size(); begin = at) {
    const char32_t letter = engine::NextCodePoint(small, at);
    if (spaceCharacters.find(letter) != spaceCharacters.npos)
      clean += ' ';
    else if (!engine::IsInvisible(letter) && ignoredCharacters.find(letter) == ignoredCharacters.npos)
      clean += small.substr(begin, at - begin);
  }
  return clean;
}

// Returns the text with separate accents joined to their letters, as labels show it.
std::string JoinAccents(std::string_view text) {
  std::string joined;
  for (size_t at = 0, begin = 0; at < text.size(); begin = at) {
    const char32_t letter = engine::NextLetter(text, at);
    if (letter < engine::FirstClusterCode)
      engine::AppendCodePoint(joined, letter);
    else
      joined += text.substr(begin, at - begin);
  }
  return joined;
}

std::string RemoveSpaces(std::string_view text) {
  std::string joined(text);
  std::erase(joined, ' ');
  return joined;
}

std::vector<std::string_view> SplitAtSpaces(std::string_view text) {
  std::vector<std::string_view> pieces;
  for (size_t blank; (blank = text.find(' ')) != text.npos;) {
    pieces.push_back(text.substr(0, blank));
    text.remove_prefix(blank + 1);
  }
  pieces.push_back(text);
  return pieces;
}

size_t CountCharacters(std::string_view text) {
  size_t count = 0;
  for (size_t at = 0; at < text.size(); ++count) engine::NextCodePoint(text, at);
  return count;
}

// Returns a pattern that finds the word at the beginning of a text, even if it is written with look-alikes.
// Other characters aren't escaped: the word lists contain only letters, and an invalid pattern never matches.
std::string ReplaceWithRegexFakeLetters(std::string_view word) {
  std::string pattern = "^";
  for (const char letter : word) {
    const auto lookAlike = std::ranges::find(lookAlikes, letter, &LookAlike::Letter);
    if (lookAlike != std::end(lookAlikes))
      pattern += lookAlike->Pattern;
    else if (letter != ' ')
      pattern += letter;
  }
  return pattern;
}

// Returns the words of a list. Leaves out empty strings, because they would match any text.
std::vector<std::string> ReadWords(const engine::Value& list) {
  std::vector<std::string> words;
  for (const engine::Value& word : list.Items())
    if (!word.AsString().empty()) words.push_back(word.AsString());
  return words;
}

bool ContainsAny(std::string_view text, const std::vector<std::string>& words) {
  return std::ranges::any_of(words, [&](const std::string& word) { return text.find(word) != text.npos; });
}

// Replaces all characters of a word except digits.
std::string Mask(std::string_view word, char replacement) {
  std::string masked;
  for (size_t at = 0; at < word.size();) {
    const char32_t letter = engine::NextCodePoint(word, at);
    const bool isDigit = letter >= '0' && letter <= '9';
    masked += isDigit ? char(letter) : replacement;
  }
  return masked;
}

}  // namespace

// --- Word lists of one language ---

BadWordLanguageNode::BadWordLanguageNode(const engine::Value& node)
    : _blockedAnywhere(ReadWords(node["wholeSentence"])), _whitelist(ReadWords(node["whitelist"])) {
  for (const std::string& word : ReadWords(node["justWord"]))
    _blockedWords.push_back(
        {word, CountCharacters(word), engine::Pattern(ReplaceWithRegexFakeLetters(word))});
  for (const std::string& pattern : ReadWords(node["regex"])) _blockedPatterns.emplace_back(pattern);
}

bool BadWordLanguageNode::IsClean(std::string_view text) {
  for (const std::string_view piece : SplitAtSpaces(text)) {
    if (piece.empty()) continue;
    const size_t length = CountCharacters(piece);
    // Also blocks the word if it has one more letter at its end, such as a plural "s".
    const auto isBlockedBy = [&](Word& word) {
      return length <= word.Length + 1 && word.LookAlikes.Matches(piece);
    };
    if (std::ranges::any_of(_blockedWords, isBlockedBy)) return false;
  }
  const std::string joined = RemoveSpaces(text);
  // The patterns in the word lists are written for text with one space at each end.
  return !HasSentence(joined) && !HasPattern(" " + joined + " ");
}

bool BadWordLanguageNode::IsCleanLight(std::string_view text) {
  for (const std::string_view piece : SplitAtSpaces(text))
    if (std::ranges::find(_blockedWords, piece, &Word::Text) != _blockedWords.end()) return false;
  const std::string joined = RemoveSpaces(text);
  return !HasSentence(joined) && !HasPattern(joined);
}

bool BadWordLanguageNode::IsInWhiteList(std::string_view text) const {
  return ContainsAny(RemoveSpaces(text), _whitelist);
}

bool BadWordLanguageNode::HasSentence(std::string_view textWithoutSpaces) const {
  return ContainsAny(textWithoutSpaces, _blockedAnywhere);
}

bool BadWordLanguageNode::HasPattern(const std::string& text) {
  return std::ranges::any_of(_blockedPatterns,
                             [&](engine::Pattern& pattern) { return pattern.Matches(text); });
}

// --- Filter for all languages ---

BadWordFilter& BadWordFilter::GetFilter() { return *filter; }

bool BadWordFilter::LoadData(std::string_view json) {
  try {
    const engine::Value root = engine::Value::Parse(json);
    if (!root.IsObject()) throw engine::ValueError("not an object");
    std::map<std::string, Node, std::less<>> nodesByList, nodesByLanguage;
    for (const auto& [language, list] : listsByLanguage) {
      Node& node = nodesByList[list];
      if (!node) node = std::make_shared<BadWordLanguageNode>(root[list]);
      nodesByLanguage[language] = node;
    }
    _nodesByLanguage = std::move(nodesByLanguage);
    FreeChat = root["freeChat"].AsBool();
    LogManager::Debug(LogTags::BadWordController, "Free Chat is:{0}", FreeChat);
    return true;
  } catch (const engine::ValueError& error) {
    LogManager::Error(LogTags::BadWordController, "There is an error loading bad word filter data! {0}",
                      error.what());
    return false;
  }
}

bool BadWordFilter::IsWordValid(std::string_view word, std::string_view language) const {
  const auto node = _nodesByLanguage.find(engine::LowerCaseAscii(language));
  if (node == _nodesByLanguage.end()) return true;  // the language isn't filtered, not even by "dflt"
  // A separate accent can hide a bad word, or be part of it.
  if (const std::string joined = JoinAccents(word); joined != word && !IsWordValid(joined, language))
    return false;
  const std::string text = Normalize(word);
  if (!node->second->IsClean(text)) return node->second->IsInWhiteList(text);
  const Node& common = _nodesByLanguage.at("dflt");
  return common->IsClean(text) || common->IsInWhiteList(text);
}

bool BadWordFilter::IsMessageValid(std::string_view message, std::string_view language) const {
  return std::ranges::all_of(SplitAtSpaces(message), [&](std::string_view piece) {
    return CountCharacters(piece) < MinCheckedLength || IsWordValid(piece, language);
  });
}

bool BadWordFilter::IsWordValidLight(std::string_view word, std::string_view language) const {
  const auto node = _nodesByLanguage.find(engine::LowerCaseAscii(language));
  if (node == _nodesByLanguage.end()) return true;
  if (const std::string joined = JoinAccents(word); joined != word && !IsWordValidLight(joined, language))
    return false;
  const std::string text = Normalize(word);
  const Node& common = _nodesByLanguage.at("dflt");
  return (node->second->IsCleanLight(text) && common->IsCleanLight(text)) || common->IsInWhiteList(text);
}

// Masks bad words, but not those written with look-alikes. Adds a space after each word, even the last one.
std::string BadWordFilter::ReplaceWordsWithCharacters(std::string_view message, char replacement,
                                                      std::string_view language) const {
  std::string text;
  for (const std::string_view piece : SplitAtSpaces(message)) {
    if (CountCharacters(piece) < MinMaskedLength || IsWordValidLight(piece, language))
      text += piece;
    else
      text += Mask(piece, replacement);
    text += ' ';
  }
  return text;
}

}  // namespace game
