// Catalogue of the types of pieces, with the properties that all pieces of a type share.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "levels/direction.h"
#include "levels/item_types.h"
#include "levels/tiled_editor_id.h"

namespace game {

// One row of the catalogue. A new type of piece needs a row here, a resource template in
// assets/templates/Items, and a class that reads its variant from the editor id (Item::Configure).
struct ItemInfo {
  ItemType Type;

  // Ids of this type in stored levels, one for each variant.
  std::vector<TiledEditorId> EditorIds;

  // Names of the goals that count this type, in lower case, and their sort order on panels (lowest first).
  std::vector<std::string_view> GoalNames;
  int GoalOrder = 50;
  // Picture that panels show for a goal of this type. Panels first fit all goal pictures into squares of the
  // same size, then apply GoalImageScale.
  std::string_view GoalPicture;
  float GoalImageScale = 1;

  // Name of this type's ItemResources template in assets/templates/Items; empty if pieces of this type never
  // appear on the board.
  std::string_view Resources;
  // Number of pieces that are created in advance and pooled. Only cubes and special items have such a pool,
  // and cubes of all colours share one. All other pieces are created when they are needed.
  int PoolSize = 0;
  // Pool sizes for the first entries of ItemResources::Particles and Animators. All other entries have a pool
  // of one.
  std::vector<int> ParticlePoolSizes, AnimatorPoolSizes;
  // Width and height of a piece, in cells. The piece extends from its own cell to the right and upwards. A
  // blaster has this length in one direction, and a width of 1.
  int Size = 1;
  // True for attachments of a cell, such as ivy and bubbles, which aren't pieces. The level builder doesn't
  // create them.
  bool IsPartOfCell = false;

  // Whether the level builder can create pieces of this type.
  bool IsPiece() const { return !Resources.empty() && !IsPartOfCell; }
};

// Returns the catalogue's row for a type, or the row for None if the value is invalid.
const ItemInfo& GetItemInfo(ItemType type);

// Returns the number of columns and rows that a piece covers. The direction matters only for blasters.
CellOffset SizeOf(ItemType type, Direction direction);

// Returns the type of piece for an editor id. Returns None for ids without a piece (None, Empty). Unknown ids
// also return None and are logged.
ItemType AsItemType(TiledEditorId id);
// Returns the index of `id` among the editor ids of the type, or -1 if it belongs to another type. Pieces get
// their colour or number of layers from this index.
int VariantOf(ItemType type, TiledEditorId id);

// Returns the type of piece that a goal counts, or None if the goal's name is unknown. Ignores case.
ItemType FindGoalType(std::string_view goalName);

}  // namespace game
