// Random names and chat messages, as other players might send them. They may contain any bytes.
#pragma once

#include <random>
#include <string>

namespace support {

// Returns a random mix of words and characters from many scripts, with some invalid bytes.
std::string StrangeText(std::mt19937& random, int maxPieces = 40);

}  // namespace support
