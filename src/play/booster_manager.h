// The boosters below the board.
#pragma once

#include <functional>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

enum class InventoryItemType : int;
class BoosterButton;
class BoosterUseBackgroundPanel;
class Cell;

// Handles the boosters: a click selects one, and the next tap on the board uses it. One instance per gameplay
// scene.
class BoosterManager : public engine::Component, public engine::SingleInstance<BoosterManager> {
 public:
  enum class BoosterState { Selected, Busy, InGamePlay };

  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // Called when a new attempt starts. Clears the selection.
  void SceneReloadedSetups();

  // --- Buttons ---

  // Updates the number on each button.
  void UpdateBoosterCounts();
  // Shows the boosters that the player has unlocked, and a lock in place of the others.
  void CheckLockStates();
  void EnableButtons();
  void DisableButtons(bool useDisabledColorOfButton);
  // Called when the button of a booster is clicked. Selects the booster, cancels its selection, or offers to
  // buy more.
  void ItemClicked(InventoryItemType itemType);
  // Raised when the player clicks a booster of which they have none left. BuyResourcesDialog then offers
  // more.
  static inline engine::Signal<BoosterManager&, InventoryItemType> OfferRequested;
  // Called when the player clicks the button at which a tutorial points.
  std::function<void(InventoryItemType)> OnItemClicked;
  // Whether clicks on the buttons are ignored.
  bool ButtonsLocked = false;
  // Draws a button above the dark overlay of a tutorial, or restores its drawing order.
  void SetButtonInFront(InventoryItemType itemType, bool inFront);
  // Returns null for boosters without a button, such as the paint brush.
  BoosterButton* FindButton(InventoryItemType itemType) const;

  // --- Selection ---

  BoosterState CurrentState() const { return _currentState; }
  // Called when a cell is tapped while a booster is selected. Uses the booster if it has an effect there.
  void CellTapped(Cell& cell);
  // Deselects the selected booster. Returns whether there was one.
  bool CancelSelection();
  // Called when a booster has been spent. The board ignores taps until the booster has finished.
  void OnBoosterSpent();
  // Called when the booster has finished or its selection is cancelled. From then on, taps on the board are
  // moves again.
  void SwitchToGamePlay();

  // --- Parts of the scene ---

  // Glows behind the selected booster.
  engine::Link<engine::Node> BoosterUseParticle;
  engine::Link<BoosterUseBackgroundPanel> BoosterBackground;
  // Parent of the tools that boosters show on the board, such as the hammer (assets/templates/Boosters).
  engine::Link<engine::Node> Boosters;

 private:
  std::vector<BoosterButton*> Buttons() const;
  void Select(InventoryItemType itemType);
  void MarkSelected(BoosterButton& selected);
  void SetButtonOrder(BoosterButton& button, int buttonOrder, int pictureOrder);
  void UpdateBoosterButtonDisplay();
  void HideSelection();

  BoosterState _currentState = BoosterState::InGamePlay;
  InventoryItemType _selected{};
  engine::Hold _hintBlocker;
  InventoryItemType _tutorialBooster{};
};

}  // namespace game
