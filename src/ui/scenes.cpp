#include "ui/scenes.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(Scenes) { return engine::Names<Scenes, 7>(); }

}  // namespace game
