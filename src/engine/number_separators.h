// Separators for thousands and decimals in the numbers that players see ({0:n0} in format.h).
#pragma once

#include <string_view>

#include "engine/per_run.h"

namespace engine {

// Number separators of the current language. SetLanguage sets them.
struct NumberSeparators {
  std::string_view Thousands = ",", Decimals = ".";
};
inline PerRun<NumberSeparators> Separators;

}  // namespace engine
