// Base class of the six combos of special items.
#pragma once

#include <vector>

#include "engine/hold.h"

namespace game {

class MatchGroup;

// Base class of combos, which also derive from SpecialItem.
class IComboItem {
 public:
  virtual ~IComboItem() = default;

  // Adds the points of a special item that was merged into the combo.
  void AddScore(int score) { ComboMergeScores += score; }
  // Keeps pieces from falling into the cells of the tapped group until AcceptFallsInGroup is called.
  void SetComboGroup(const MatchGroup& group);
  void AcceptFallsInGroup() { _fallBlockers.clear(); }

  int ComboMergeScores = 0;

 private:
  std::vector<engine::Hold> _fallBlockers;
};

}  // namespace game
