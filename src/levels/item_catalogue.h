// All that is known about a kind of piece without having one.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "levels/direction.h"
#include "levels/item_types.h"
#include "levels/tiled_editor_id.h"

namespace game {

// One row of the catalogue. A new kind of piece needs a row here, its bundle in assets/templates/Items and
// its class, which reads its variant from the editor id (Item::Configure).
struct ItemKind {
  ItemType Type;

  // What stands for it in stored levels.
  std::vector<TiledEditorId> EditorIds;

  // The names of goals that count it, in small letters, and where such a goal is shown: lower orders come
  // first.
  std::vector<std::string_view> GoalNames;
  int GoalOrder = 50;
  // Its picture on panels, in the space of one cell, and how much larger than others it is shown there.
  std::string_view GoalPicture;
  float GoalImageScale = 1;

  // Its ItemResources below assets/templates/Items; empty for what never comes onto the board.
  std::string_view Resources;
  // Cubes and special items come from pools of that size. All other pieces are made when they are needed.
  int PoolSize = 0;
  // Copies kept ready for the first entries of ItemResources::Particles and Animators; one of each other.
  std::vector<int> ParticlePools, AnimatorPools;
  // What is out of its animators' pools is taken back for a new attempt.
  bool RecycleAnimators = false;
  // It covers so many cells to the right and upwards from its own; a blaster only in one of these directions.
  int Size = 1;
  // It lies over cells or belongs to them: the level builder makes no piece of it.
  bool BelongsToCell = false;

  // Whether the level builder can make a piece of it.
  bool IsPiece() const { return !Resources.empty() && !BelongsToCell; }
};

// The row of a kind. Numbers that are no kind have that of None.
const ItemKind& KindOf(ItemType type);

// How many columns and rows a piece covers that points to that side.
CellStep SizeOf(ItemType type, Direction direction);

// The kind that an editor id makes. None for those that make no piece (None, Empty), and for unknown ones,
// which is logged.
ItemType AsItemType(TiledEditorId id);
// Which of its kind's editor ids that is, counted from 0: the kinds read their colour or their layers from
// it. -1 when it belongs to another kind.
int VariantOf(ItemType type, TiledEditorId id);

// The kind that a goal counts, by the goal's name in any case; None for a name that means nothing.
ItemType FindGoalType(std::string_view goalName);

}  // namespace game
