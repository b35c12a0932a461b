// The scenes of the game.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class Scenes { None, LevelLoader, GamePlay, Map, Start, LevelEdit, MapForCash };
engine::ValueNames EnumNames(Scenes);
// Whether the scene is one of the two maps. Cash mode has its own.
constexpr bool IsMap(Scenes scene) { return scene == Scenes::Map || scene == Scenes::MapForCash; }

}  // namespace game
