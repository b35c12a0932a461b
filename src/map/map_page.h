// The pages of the map, from the left to the right.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class MapPage { Shop, Lives, Map, Social, Leaderboard };
inline auto EnumNames(MapPage) { return engine::Names<MapPage, 5>(); }

}  // namespace game
