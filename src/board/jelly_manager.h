// Lets the jelly grow.
#pragma once

#include <vector>

#include "board/cell_pairs.h"
#include "engine/hold.h"
#include "engine/object.h"

namespace game {

class JellyItem;
class Level;

// After each move in which no jelly was destroyed, one jelly spreads into a neighbouring cell. Also knows
// whether special items are still at work, because a chain of them counts as one move. Belongs to its level.
class JellyManager {
 public:
  explicit JellyManager(Level& level);

  // Every jelly joins when it is created, which raises the goal, and leaves before it is removed.
  void Add(JellyItem& jellyItem);
  void Remove(JellyItem& jellyItem);
  // A jelly was destroyed: nothing spreads in this move.
  void InformJellyExplode();

  // A special item is at work while the hold is kept. When the last one ends, the chain is over: jelly
  // spreads unless some was destroyed, and the turn ends (Level::ExplodeEnded).
  [[nodiscard]] engine::Hold WaitSpecialItem() { return SpecialItemsInAction.Take(); }
  bool AreThereSpecialItemsInAction() const { return SpecialItemsInAction.Held(); }
  engine::HoldCounter SpecialItemsInAction{"special items in action"};

  // The spread of a move, if it is due.
  void Spread();
  // A booster struck: what it has destroyed stops no spread.
  void ResetExplodeCounter();
  // Nothing spreads while the hold is kept.
  [[nodiscard]] engine::Hold Disable() { return Disables.Take(); }
  engine::HoldCounter Disables{"jelly"};

 private:
  void ChainEnded();
  void SpreadWithoutControl();

  Level& _level;
  std::vector<engine::Ref<JellyItem>> _items;
  std::vector<CellPairs> _candidateCells, _candidateCellsHinted;
  static constexpr int NoMove = -1;   // boosters can be used before the first move, which is number 1
  int _jellyExplodedAtMove = NoMove;  // the number of the move, so that bought moves change nothing
  bool _jellyExplodedInSpecialItemChain = false;
};

}  // namespace game
