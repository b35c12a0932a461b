// The scenes of the game.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class Scenes { None, LevelLoader, GamePlay, Map, Start, LevelEdit, MapForCash };
engine::ValueNames EnumNames(Scenes);
// Cash mode has its own map scene.
constexpr bool IsMap(Scenes scene) { return scene == Scenes::Map || scene == Scenes::MapForCash; }

}  // namespace game
