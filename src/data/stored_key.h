// Type of the keys in keys.h, for code that only passes them on.
#pragma once

#include <string_view>

namespace game {

using StoredKey = std::string_view;

}  // namespace game
