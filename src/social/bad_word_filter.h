// Finds bad words in names, descriptions and chat messages.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pattern.h"
#include "engine/value.h"

namespace game {

// Word lists of one language. Their format is described in assets/words/badwords.json.
class BadWordLanguageNode {
 public:
  explicit BadWordLanguageNode(const engine::Value& node);

  // Return whether the text contains no bad word. The text must be in lower case. IsCleanLight doesn't detect
  // words written with look-alikes, such as "5" for "s".
  bool IsClean(std::string_view text);
  bool IsCleanLight(std::string_view text);
  bool IsInWhiteList(std::string_view text) const;

 private:
  struct Word {
    std::string Text;
    size_t Length;  // in characters
    engine::Pattern LookAlikes;
  };
  bool HasSentence(std::string_view textWithoutSpaces) const;
  bool HasPattern(const std::string& text);

  std::vector<Word> _blockedWords;
  std::vector<std::string> _blockedAnywhere, _whitelist;
  std::vector<engine::Pattern> _blockedPatterns;
};

// The word lists of all languages. Languages are identified by their codes ("de", "pt-BR"). In a language
// without lists, all text is allowed.
class BadWordFilter {
 public:
  // The shared filter. Allows all text until the word lists have been loaded.
  static BadWordFilter& GetFilter();

  // Replaces all lists with those of a JSON document. If the document is invalid, returns false and keeps the
  // old lists.
  bool LoadData(std::string_view json);

  // Return whether the player may send this text. IsWordValid checks a whole name or description,
  // IsMessageValid each word of a chat message.
  bool IsWordValid(std::string_view word, std::string_view language) const;
  bool IsMessageValid(std::string_view message, std::string_view language) const;

  // Masks bad words in a chat message: replaces all their characters except digits with `replacement`. The
  // result ends with an extra space.
  std::string ReplaceWordsWithCharacters(std::string_view message, char replacement,
                                         std::string_view language) const;
  bool IsWordValidLight(std::string_view word, std::string_view language) const;

  // Whether chat messages are sent without a check. Set by the loaded word lists.
  bool FreeChat = false;

 private:
  using Node = std::shared_ptr<BadWordLanguageNode>;
  std::map<std::string, Node, std::less<>> _nodesByLanguage;  // by language code in lower case
};

}  // namespace game
