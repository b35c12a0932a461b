// Identities that nobody else has: 128 bits from the system's source of chance.
#pragma once

#include <string>

namespace game {

// In the usual form of 36 letters.
std::string NewGuid();
// In 22 letters that can stand in an address.
std::string ShortGuid();

}  // namespace game
