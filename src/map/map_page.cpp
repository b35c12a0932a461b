#include "map/map_page.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(MapPage) { return engine::Names<MapPage, 5>(); }

}  // namespace game
