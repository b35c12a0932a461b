// Tests need no service but those that they set themselves.
#include "shell/addresses.h"

namespace support {

const bool without_services = (game::ReadsServices = false, true);

}  // namespace support
