// What the variants of A/B tests change.
#pragma once

#include <string>
#include <string_view>

namespace game {

// Fetches the file of a variant and stores what it says, for AbDataHelper and others to read. Once that is
// done, the key is set for good, so that the test is never applied again. A type that the game doesn't know
// changes nothing.
void FetchAndProcess(const std::string& testType, std::string_view address, const std::string& onceKey);

}  // namespace game
