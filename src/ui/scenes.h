// The scenes that the game goes through.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class Scenes { None, LevelLoader, GamePlay, Map, Start, LevelEdit, MapForCash };
engine::ValueNames EnumNames(Scenes);
// Players who earn money have a map of their own.
constexpr bool IsMap(Scenes scene) { return scene == Scenes::Map || scene == Scenes::MapForCash; }

}  // namespace game
