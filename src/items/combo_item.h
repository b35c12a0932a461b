// What the six combos share.
#pragma once

#include <vector>

#include "engine/hold.h"

namespace game {

class MatchGroup;

// Inherited beside SpecialItem or one of its kinds.
class IComboItem {
 public:
  virtual ~IComboItem() = default;

  // The points of a special item that went into it.
  void AddScore(int score) { ComboMergeScores += score; }
  // Closes the cells of the tapped group to falls until the combo gives them back.
  void SetComboGroup(const MatchGroup& group);
  void AcceptFallsInGroup() { _closedCells.clear(); }

  int ComboMergeScores = 0;

 private:
  std::vector<engine::Hold> _closedCells;
};

}  // namespace game
