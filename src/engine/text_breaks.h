// Finds where characters, words and lines end, according to Unicode.
#pragma once

#include <unicode/ubrk.h>
#include <unicode/unistr.h>

#include <stdexcept>

namespace engine {

// Finds all places in the text where a character, word or line may end. The result is valid until the text is
// destroyed, or until the next call for the same type. Only for the main thread. Throws a runtime_error if
// the library ICU was installed without its data.
template <UBreakIteratorType Type>
UBreakIterator* FindBreaks(const icu::UnicodeString& text) {
  UErrorCode error = U_ZERO_ERROR;
  static UBreakIterator* const breaks = ubrk_open(Type, "", nullptr, 0, &error);
  if (!breaks) throw std::runtime_error("the data of the library ICU is missing");
  ubrk_setText(breaks, text.getBuffer(), text.length(), &error);
  return breaks;
}

}  // namespace engine
