// What strangers may choose as their name or write into a chat: any bytes at all.
#pragma once

#include <random>
#include <string>

namespace support {

// Mostly pieces of real writing in many scripts, cut and damaged, with letters and bytes that nobody expects.
std::string StrangeText(std::mt19937& random, int mostPieces = 40);

}  // namespace support
