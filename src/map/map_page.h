// The pages of the map, from left to right.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class MapPage { Shop, Lives, Map, Social, Leaderboard };
engine::ValueNames EnumNames(MapPage);

}  // namespace game
