// Regular expressions from untrusted sources, such as downloaded word lists.
#pragma once

#include <memory>
#include <string>
#include <string_view>

struct pcre2_real_code_8;

namespace engine {

// A Perl-compatible regular expression for UTF-8 text. It can neither freeze nor crash the game: a pattern
// that is invalid or takes too long is logged and never matches again.
class Pattern {
 public:
  explicit Pattern(std::string_view pattern);

  // Whether any part of the text matches the pattern.
  bool Matches(std::string_view text);

 private:
  struct CodeDeleter {
    void operator()(pcre2_real_code_8* code) const;
  };

  std::string _text;
  std::unique_ptr<pcre2_real_code_8, CodeDeleter> _code;
};

}  // namespace engine
