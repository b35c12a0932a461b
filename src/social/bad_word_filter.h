// Whether other people want to read what a player writes.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pattern.h"
#include "engine/per_run.h"
#include "engine/value.h"

namespace game {

// The words of one language. What those lists mean stands in assets/words/badwords.json.
class BadWordLanguageNode {
 public:
  explicit BadWordLanguageNode(const engine::Value& node);

  // Whether there is nothing in a text of small letters. The light check takes no look-alike letters for
  // others.
  bool IsClean(std::string_view text);
  bool IsCleanLight(std::string_view text);
  bool IsInWhiteList(std::string_view text) const;

 private:
  struct Word {
    std::string Text;
    size_t Length;  // in letters
    engine::Pattern LookAlikes;
  };
  bool HasSentence(std::string_view withoutBlanks) const;
  bool HasPattern(const std::string& text);

  std::vector<Word> _justWord;
  std::vector<std::string> _wholeSentence, _whitelist;
  std::vector<engine::Pattern> _regex;
};

// Languages are given by their codes ("de", "pt-BR"). One that has no lists lets everything pass.
class BadWordFilter {
 public:
  // The one that everybody asks. Until the lists are read, everything passes.
  static BadWordFilter& GetFilter();

  // Takes the lists of a document. False when it can't be read: those that were there stay.
  bool LoadData(std::string_view json);

  // For what is about to be sent: names and descriptions as a whole, chat lines word by word.
  bool IsWordValid(std::string_view word, std::string_view language) const;
  bool IsMessageValid(std::string_view message, std::string_view language) const;

  // For what others have sent: puts the character in place of each letter of a bad word. A blank follows the
  // last word.
  std::string ReplaceWordsWithCharacters(std::string_view message, char replacement,
                                         std::string_view language) const;
  bool IsWordValidLight(std::string_view word, std::string_view language) const;

  // The lists allow every chat line to be sent.
  bool FreeChat = false;

 private:
  using Node = std::shared_ptr<BadWordLanguageNode>;
  std::map<std::string, Node, std::less<>> _badWordListMap;  // by small codes of languages
};

}  // namespace game
