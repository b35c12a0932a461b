// Search patterns (regular expressions) that may come from outside the game.
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct pcre2_real_code_8;

namespace engine {

// A pattern in the dialect of Perl, for UTF-8. It can neither stop the game nor end it: one that can't be
// read, or that takes too long with some text, is logged and is found nowhere from then on.
class Pattern {
 public:
  explicit Pattern(std::string_view pattern);

  // Whether any part of the text fits.
  bool IsIn(std::string_view text);

 private:
  struct Free {
    void operator()(pcre2_real_code_8* code) const;
  };

  std::string _text;
  std::unique_ptr<pcre2_real_code_8, Free> _code;
};

}  // namespace engine
