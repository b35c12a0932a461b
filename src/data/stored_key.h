// What passes keys on needs no more than this; the keys themselves stand in keys.h.
#pragma once

#include <string_view>

namespace game {

using StoredKey = std::string_view;

}  // namespace game
