// Random texts like those that strangers may use for names and chat messages. They may contain any bytes.
#pragma once

#include <random>
#include <string>

namespace support {

// Returns a text that consists mostly of real words and signs from many scripts, but cut, damaged and mixed
// with unexpected characters and bytes.
std::string StrangeText(std::mt19937& random, int maxPieces = 40);

}  // namespace support
