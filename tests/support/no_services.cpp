// Clears all addresses and keys, so that tests only use services that they have set themselves.
#include "shell/addresses.h"

namespace support {

const bool without_services = (game::LoadsServiceFiles = false, true);

}  // namespace support
