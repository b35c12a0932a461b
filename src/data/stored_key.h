// Type of the keys in keys.h. It has its own header, so that other headers needn't include all keys.
#pragma once

#include <string_view>

namespace game {

using StoredKey = std::string_view;

}  // namespace game
