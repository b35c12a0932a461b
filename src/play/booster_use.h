// What boosters do to the board.
#pragma once

#include <string_view>

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "levels/direction.h"

namespace game {

enum class ExplodeReason;
enum class InventoryItemType : int;
class BoosterManager;
class Cell;

// Sits beside the level being played and ends with it. Each use takes one booster out of the player's bag and
// counts as a turn, not as a move; falls wait until it has struck.
class BoosterUse : public engine::Component {
 public:
  // Whether the booster does anything to what is in the cell.
  static bool CanBeUsed(InventoryItemType booster, const Cell& cell);
  void Start(BoosterManager& manager, InventoryItemType booster, Cell& cell);

 private:
  using Target = engine::Ref<Cell>;
  struct Use;
  static const Use uses[];
  static const Use& UseOf(InventoryItemType booster);

  // Tells that the booster is at work; false when the player has none after all.
  bool Spend(InventoryItemType booster);
  // What acts on the board for a booster.
  engine::Node& Tool(std::string_view name) const;
  engine::Routine UseHammer(Target cell);
  engine::Routine UseAnvil(Target cell);
  engine::Routine UseBoxingGlove(Target cell);
  engine::Routine UseShuffle(Target cell);
  engine::Routine UsePaintBrush(Target cell);
  engine::Tween StrikeColumn(const Cell& cell, engine::Node& anvil);
  engine::Tween StrikeRow(const Cell& cell, engine::Node& glove);
  // Passes over a cell: hits what can be hit.
  void Strike(Cell& cell, Direction from, ExplodeReason reason);

  engine::Ref<BoosterManager> _manager;
};

}  // namespace game
