// Spreads jelly at the end of a turn.
#pragma once

#include <vector>

#include "board/cell_pairs.h"
#include "engine/hold.h"
#include "engine/object.h"

namespace game {

class JellyItem;
class Level;

// Spreads one jelly into a neighbouring cell at the end of a turn in which no jelly was destroyed. Also
// tracks whether special items are still active, because a chain of them belongs to one turn. Owned by its
// level.
class JellyManager {
 public:
  explicit JellyManager(Level& level);

  // Called when a jelly has been created. During play, also raises the goal by one jelly.
  void Add(JellyItem& jellyItem);
  // Called before a jelly disappears.
  void Remove(JellyItem& jellyItem);
  // Called when a jelly was destroyed, so that no jelly spreads in this turn.
  void InformJellyExplode();

  // Marks a special item as active until the returned hold is released. When the last hold is released, the
  // turn ends (Level::ExplodeEnded).
  [[nodiscard]] engine::Hold WaitSpecialItem() { return SpecialItemsInAction.Take(); }
  bool AreThereSpecialItemsInAction() const { return SpecialItemsInAction.IsHeld(); }
  engine::HoldCounter SpecialItemsInAction{"special items in action"};

  // Called at the end of a turn. Spreads one jelly, unless jelly was destroyed or no moves are left.
  void Spread();
  // Stops the jelly from spreading as long as the hold exists.
  [[nodiscard]] engine::Hold Disable() { return SpreadBlockers.Take(); }
  engine::HoldCounter SpreadBlockers{"jelly"};

 private:
  Level& _level;
  std::vector<engine::Ref<JellyItem>> _items;
  std::vector<CellPairs> _candidateCells, _candidateCellsHinted;
  int _jellyExplodedAtMove = 0;  // number of moves made when jelly was last destroyed
};

}  // namespace game
