// The boosters below the board.
#pragma once

#include "engine/component.h"

namespace game {

class Cell;

// A click selects a booster, the next tap on the board uses it.
class BoosterManager : public engine::Component {
 public:
  // A tap on the board while a booster is selected.
  void CellTapped(Cell& cell);
  void EnableButtons();
  void DisableButtons(bool useDisabledColorOfButton);
  // For the back key: takes back a selection, and tells whether there was one.
  bool ShouldCancellSelectedItem();
};

}  // namespace game
