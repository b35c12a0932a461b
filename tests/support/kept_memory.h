// Some libraries keep memory that nobody can free. While one of these lives, the check for leaks looks away.
#pragma once

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

namespace support {

struct [[maybe_unused]] KeptMemory {
#if __has_feature(address_sanitizer)
  __lsan::ScopedDisabler Disabler;
#endif
};

}  // namespace support
