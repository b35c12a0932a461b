// Every test fails when the game reports a failure (engine/guard.h), unless it says that it provokes some.
#pragma once

#include <optional>

namespace support {

// The running test reports so many failures on purpose; without a number, at least one.
void ExpectFailures(std::optional<int> count = {});

}  // namespace support
