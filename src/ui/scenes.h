// The scenes that the game goes through.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class Scenes { None, LevelLoader, GamePlay, Map, Start, LevelEdit, MapForCash };
engine::ValueNames EnumNames(Scenes);

}  // namespace game
