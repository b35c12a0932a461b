// The boosters below the board.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

class Cell;

// A click selects a booster, the next tap on the board uses it.
class BoosterManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Writes how many the player has.
  void UpdateBoosterCounts();
  // "+" when there is none.
  static std::string FormatCount(int count);
  // Shows those that the player has reached, and a lock in place of the others.
  void CheckLockStates();

  // A tap on the board while a booster is selected.
  void CellTapped(Cell& cell);
  void EnableButtons();
  void DisableButtons(bool useDisabledColorOfButton);
  // For the back key: takes back a selection, and tells whether there was one.
  bool ShouldCancellSelectedItem();

  // Hammer, anvil, boxing glove and dice.
  std::vector<engine::Link<engine::Node>> BoosterButtons, LockImages;
  std::vector<engine::Link<engine::Label>> BoosterAmounts;
};

}  // namespace game
