// What the fuzzer (tools/fuzz) feeds with whatever it makes up, and the tests with its seeds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace wire {

// Reads the input as the kind of data that its first byte names, writes what it has read and reads that
// again. Input that is refused is fine; a crash, or another result the second time, ends the program.
void ReadAnything(std::string_view input);

// An input of each kind with much in it.
std::vector<std::string> Seeds();

}  // namespace wire
