// Type of the keys in keys.h, and keys of values that belong to one account. They have their own header, so
// that other headers needn't include all keys.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

using StoredKey = std::string_view;

// Return the key for the value of the current player or of another account, such as "CrownRush1003". In
// keys.h, these keys are marked with "+ user id".
std::string UserKey(StoredKey key);
std::string UserKey(StoredKey key, int64_t userId);

}  // namespace game
