// Describes a piece that the level builder has to create.
#pragma once

#include "board/item_properties.h"

namespace game {

enum class GroupId;
enum class ItemType;
enum class TiledEditorId;

//   builder.CreateItem({.ItemType = ItemType::Bomb});
struct ItemDescription {
  game::ItemType ItemType{};
  // The variant, for kinds that have several: a colour, a direction or a number of layers.
  game::TiledEditorId TiledEditorId{};
  ItemProperties Properties;
  // The group from which the piece was chosen.
  game::GroupId GroupId{};
};

}  // namespace game
