#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/pattern.h"

#include <pcre2.h>

#include "engine/log.h"

namespace engine {
namespace {

// Limits for one search. In text as long as a chat message, a normal pattern takes a few hundred steps, and a
// malicious one takes millions.
constexpr uint32_t MaxSteps = 10000;
constexpr uint32_t MaxKilobytes = 1000;
constexpr size_t MaxPatternLength = 10000;

// Resources that are reused for each search.
struct Search {
  pcre2_match_context* Limits = pcre2_match_context_create(nullptr);
  pcre2_match_data* Result = pcre2_match_data_create(1, nullptr);
  Search() {
    pcre2_set_match_limit(Limits, MaxSteps);
    pcre2_set_heap_limit(Limits, MaxKilobytes);
  }
  ~Search() {
    pcre2_match_data_free(Result);
    pcre2_match_context_free(Limits);
  }
};

void LogError(std::string_view pattern, int error) {
  PCRE2_UCHAR8 reason[200] = "";
  pcre2_get_error_message(error, reason, sizeof reason);
  Log(LogLevel::Warning, "Pattern",
      "\"" + std::string(pattern) + "\" is ignored: " + reinterpret_cast<char*>(reason));
}

}  // namespace

void Pattern::CodeDeleter::operator()(pcre2_real_code_8* code) const { pcre2_code_free(code); }

// Shortens patterns that are too long, for the log. They stay one character too long, so PCRE2 rejects them.
Pattern::Pattern(std::string_view pattern) : _text(pattern.substr(0, MaxPatternLength + 1)) {
  // Invalid bytes match nothing, but the text around them is searched.
  constexpr uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF | PCRE2_NEVER_BACKSLASH_C;
  const auto text = reinterpret_cast<PCRE2_SPTR>(_text.data());
  const std::unique_ptr<pcre2_compile_context, decltype(&pcre2_compile_context_free)> limits(
      pcre2_compile_context_create(nullptr), pcre2_compile_context_free);
  pcre2_set_max_pattern_length(limits.get(), MaxPatternLength);
  int error = 0;
  size_t errorOffset = 0;
  _code.reset(pcre2_compile(text, _text.size(), options, &error, &errorOffset, limits.get()));
  if (!_code) LogError(_text, error);
}

bool Pattern::Matches(std::string_view text) {
  static const Search search;
  if (!_code) return false;
  const int found = pcre2_match(_code.get(), reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), 0, 0,
                                search.Result, search.Limits);
  if (found >= 0) return true;
  if (found != PCRE2_ERROR_NOMATCH) {
    LogError(_text, found);
    _code.reset();
  }
  return false;
}

}  // namespace engine
