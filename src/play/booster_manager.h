// The boosters below the board.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace game {

enum class InventoryItemType : int;
class BoosterButton;
class BoosterUseBackgroundPanel;
class Cell;

// A click selects a booster, the next tap on the board uses it. One for each gameplay scene.
class BoosterManager : public engine::Component, public engine::SingleInstance<BoosterManager> {
 public:
  enum class BoosterState { Selected, Busy, InGamePlay };

  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // A new attempt: nothing is selected.
  void SceneReloadedSetups();

  // --- The buttons ---

  // Writes how many the player has.
  void UpdateBoosterCounts();
  // Shows those that the player has reached, and a lock in place of the others.
  void CheckLockStates();
  void EnableButtons();
  void DisableButtons(bool useDisabledColorOfButton);
  // A click on the button of a booster: selects it, takes the selection back, or offers to buy some.
  void ItemClicked(InventoryItemType itemType);
  // Told of each such click while a tutorial points at a button.
  std::function<void(InventoryItemType)> OnItemClicked;
  // No click does anything.
  bool ButtonsLocked = false;
  // Draws a button above the dark of a tutorial, and puts it back.
  void LiftButton(InventoryItemType itemType, bool up);
  // None for the paint brush.
  BoosterButton* ButtonOf(InventoryItemType itemType) const;

  // --- A selection ---

  BoosterState CurrentState() const { return _currentState; }
  // A tap on the board while a booster is selected: uses it if that does something there.
  void CellTapped(Cell& cell);
  // Tells whether there was one.
  bool CancelSelection();
  // The booster was taken out of the player's bag and is at work: the board takes no taps.
  void BeginUse();
  // The board takes its usual taps again.
  void SwitchToGamePlay();

  // --- Parts of the scene ---

  // Shines behind the selected one.
  engine::Link<engine::Node> BoosterUseParticle;
  engine::Link<BoosterUseBackgroundPanel> BoosterBackground;
  // What acts on the board (assets/templates/Boosters).
  engine::Link<engine::Node> Boosters;

 private:
  std::vector<BoosterButton*> Buttons() const;
  void Select(InventoryItemType itemType);
  void MarkSelected(BoosterButton& selected);
  void SortButton(BoosterButton& button, int buttonOrder, int pictureOrder);
  void UpdateBoosterButtonDisplay();
  void CreateNotEnoughResourcesDialog(InventoryItemType itemType);
  void HideSelection();

  BoosterState _currentState = BoosterState::InGamePlay;
  InventoryItemType _selected{};
  engine::Hold _hints;
  InventoryItemType _lifted{};
};

}  // namespace game
