// Entry point of the fuzzer (tools/fuzz), also used by a test.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace wire {

// Reads the input as the kind of data that its first byte specifies, writes the result and reads it again.
// Rejected input is fine. If the second result differs from the first, the program aborts.
void ReadAnything(std::string_view input);

// Returns a valid input for each type of data that ReadAnything can read.
std::vector<std::string> Seeds();

}  // namespace wire
