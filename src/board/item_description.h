// What the level builder needs to know to make a piece.
#pragma once

#include "board/item_properties.h"

namespace game {

enum class GroupId;
enum class ItemType;
enum class TiledEditorId;

//   builder.CreateItem({.ItemType = ItemType::Bomb});
struct ItemDescription {
  game::ItemType ItemType{};
  // The variant, for kinds that have some: a colour, a direction, a number of layers.
  game::TiledEditorId TiledEditorId{};
  ItemProperties Properties;
  // The group that it was drawn from.
  game::GroupId GroupId{};
};

}  // namespace game
