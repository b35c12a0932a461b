// The pages of the map, from the left to the right.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class MapPage { Shop, Lives, Map, Social, Leaderboard };
engine::ValueNames EnumNames(MapPage);

}  // namespace game
