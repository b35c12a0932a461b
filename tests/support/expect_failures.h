// Makes a test fail if the game reports a failure (engine/guard.h) that the test doesn't expect.
#pragma once

#include <optional>

namespace support {

// Expects this number of reported failures in the running test; without a number, at least one.
void ExpectFailures(std::optional<int> count = {});

}  // namespace support
