// Lets the jelly grow.
#pragma once

#include <vector>

#include "board/cell_pairs.h"
#include "engine/hold.h"
#include "engine/object.h"

namespace game {

class JellyItem;
class Level;

// At the end of each turn in which no jelly was destroyed, one jelly spreads into a neighbouring cell. Also
// knows whether special items are still at work, because a chain of them belongs to one turn. Belongs to its
// level.
class JellyManager {
 public:
  explicit JellyManager(Level& level);

  // Every jelly joins when it is created, which raises the goal, and leaves before it is removed.
  void Add(JellyItem& jellyItem);
  void Remove(JellyItem& jellyItem);
  // A jelly was destroyed: nothing spreads in this turn.
  void InformJellyExplode();

  // A special item is at work while the hold is kept. When the last one ends, so does the turn
  // (Level::ExplodeEnded).
  [[nodiscard]] engine::Hold WaitSpecialItem() { return SpecialItemsInAction.Take(); }
  bool AreThereSpecialItemsInAction() const { return SpecialItemsInAction.Held(); }
  engine::HoldCounter SpecialItemsInAction{"special items in action"};

  // The turn ends.
  void Spread();
  // Nothing spreads while the hold is kept.
  [[nodiscard]] engine::Hold Disable() { return Disables.Take(); }
  engine::HoldCounter Disables{"jelly"};

 private:
  Level& _level;
  std::vector<engine::Ref<JellyItem>> _items;
  std::vector<CellPairs> _candidateCells, _candidateCellsHinted;
  int _jellyExplodedAtMove = 0;  // the number of the move, so that bought moves change nothing
};

}  // namespace game
