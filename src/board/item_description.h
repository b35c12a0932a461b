// What the level builder needs to know to make a piece.
#pragma once

#include "board/item_properties.h"
#include "levels/item_types.h"
#include "levels/tiled_editor_id.h"

namespace game {

//   builder.CreateItem({.ItemType = ItemType::Bomb});
struct ItemDescription {
  game::ItemType ItemType = game::ItemType::None;
  // The variant, for kinds that have some: a colour, a direction, a number of layers.
  game::TiledEditorId TiledEditorId = game::TiledEditorId::None;
  ItemProperties Properties;
  // The group that it was drawn from.
  game::GroupId GroupId = game::GroupId::None;
};

}  // namespace game
