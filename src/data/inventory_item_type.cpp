#include "data/inventory_item_type.h"

#include "engine/make_enum_names.h"

namespace game {

engine::ValueNames EnumNames(InventoryItemType) { return engine::Names<InventoryItemType, 51>(); }
std::string_view Name(InventoryItemType type) { return engine::NameOf<InventoryItemType, 51>(type); }

}  // namespace game
