// Makes the leak check ignore memory that is allocated while the object exists. For libraries that never free
// their memory.
#pragma once

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

namespace support {

struct [[maybe_unused]] LeakCheckDisabler {
#if __has_feature(address_sanitizer)
  __lsan::ScopedDisabler Disabler;
#endif
};

}  // namespace support
