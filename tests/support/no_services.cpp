// Makes the tests ignore addresses.json and keys.json, so that they can't reach a service unless they set its
// address themselves.
#include "shell/addresses.h"

namespace support {

const bool without_services = (game::LoadsServiceFiles = false, true);

}  // namespace support
