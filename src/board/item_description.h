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
  // Variant of the piece, for types that have several: a colour, a direction or a number of layers.
  game::TiledEditorId TiledEditorId{};
  ItemProperties Properties;
  // ItemGroup from which the level chose the piece at random; None for all other pieces.
  game::GroupId GroupId{};
};

}  // namespace game
