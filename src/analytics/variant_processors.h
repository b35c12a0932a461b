// Applies the variants of A/B tests.
#pragma once

#include <string>
#include <string_view>

namespace game {

// Downloads the file of a variant and stores its values, which AbDataHelper and others read. Then marks
// `onceKey` as completed, so that the test is never applied again. Does nothing for unknown types.
void FetchAndProcess(const std::string& testType, std::string_view address, const std::string& onceKey);

}  // namespace game
