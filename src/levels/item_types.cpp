#include "levels/item_types.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(ItemType) { return engine::Names<ItemType, ItemTypeCount>(); }
std::string_view Name(ItemType type) { return engine::NameOf<ItemType, ItemTypeCount>(type); }

}  // namespace game
