#include "levels/direction.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(Direction) { return engine::Names<Direction, 9>(); }
std::string_view Name(Direction direction) { return engine::NameOf<Direction, 9>(direction); }

}  // namespace game
