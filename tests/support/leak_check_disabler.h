// Switches off the leak check for as long as the object exists, for libraries whose memory can't be freed.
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
