// What boosters do to the board.
#pragma once

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "levels/direction.h"
#include "levels/item_types.h"
#include "play/booster_manager.h"

namespace game {

class Cell;

// Sits beside the level being played and ends with it. Each use takes one booster out of the player's bag and
// counts as a turn, not as a move; falls wait until it has struck.
class BoosterUse : public engine::Component {
 public:
  using State = BoosterManager::BoosterState;

  // Whether the booster does anything to what is in the cell.
  static bool CanBeUsed(State state, const Cell& cell);
  void Start(BoosterManager& manager, State state, Cell& cell);

 private:
  using Target = engine::Ref<Cell>;

  // Tells that the booster is at work; false when the player has none after all.
  bool Spend(State state);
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
