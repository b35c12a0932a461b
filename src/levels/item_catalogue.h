// Catalogue of the kinds of pieces, with the properties that all pieces of a kind share.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "levels/direction.h"
#include "levels/item_types.h"
#include "levels/tiled_editor_id.h"

namespace game {

// One row of the catalogue. A new kind of piece needs a row here, a resource template in
// assets/templates/Items, and a class that reads its variant from the editor id (Item::Configure).
struct ItemInfo {
  ItemType Type;

  // Ids of the kind in stored levels, one for each variant.
  std::vector<TiledEditorId> EditorIds;

  // Names of the goals that count this kind, in lower case, and their sort order on panels (lowest first).
  std::vector<std::string_view> GoalNames;
  int GoalOrder = 50;
  // Picture of the kind's goals on panels. Panels first fit all pictures into squares of the same size, then
  // apply GoalImageScale.
  std::string_view GoalPicture;
  float GoalImageScale = 1;

  // Name of the kind's ItemResources template in assets/templates/Items; empty if the kind never appears on
  // the board.
  std::string_view Resources;
  // Size of the kind's pool. Only cubes and special items have one; all other pieces are created when they
  // are needed.
  int PoolSize = 0;
  // Pool sizes for the first entries of ItemResources::Particles and Animators. All other entries have a pool
  // of one.
  std::vector<int> ParticlePoolSizes, AnimatorPoolSizes;
  // Whether animators that are still in use return to their pools when a new attempt starts.
  bool RecycleAnimators = false;
  // Number of cells that a piece covers to the right and upwards, including its own. A blaster extends in
  // only one of these directions.
  int Size = 1;
  // Whether pieces of this kind are part of a cell or cover it. The level builder doesn't create them.
  bool IsPartOfCell = false;

  // Whether the level builder can create pieces of this kind.
  bool IsPiece() const { return !Resources.empty() && !IsPartOfCell; }
};

// Returns the catalogue's row for a kind, or the row for None if the value is invalid.
const ItemInfo& GetItemInfo(ItemType type);

// Returns the number of columns and rows that a piece covers. The direction matters only for blasters.
CellOffset SizeOf(ItemType type, Direction direction);

// Returns the kind of piece for an editor id. Returns None for ids without a piece (None, Empty). Unknown ids
// also return None and are logged.
ItemType AsItemType(TiledEditorId id);
// Returns the index of `id` among the editor ids of the kind, or -1 if it belongs to another kind. Pieces get
// their colour or number of layers from this index.
int VariantOf(ItemType type, TiledEditorId id);

// Returns the kind that a goal counts, or None if the name is unknown. Ignores case.
ItemType FindGoalType(std::string_view goalName);

}  // namespace game
