// The scenes that TessarySceneManager can load.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class Scenes { None, LevelLoader, GamePlay, Map, Start, LevelEdit, MapForCash };
engine::ValueNames EnumNames(Scenes);
// Whether the scene is a map. Cash mode has its own map scene.
constexpr bool IsMap(Scenes scene) { return scene == Scenes::Map || scene == Scenes::MapForCash; }

}  // namespace game
