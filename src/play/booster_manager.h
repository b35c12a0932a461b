// The boosters below the board.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/inventory_item_type.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class AnvilBooster;
class BoosterUseBackgroundPanel;
class BoxingGloveBooster;
class Cell;
class HammerBooster2D;
class SpriteButton;

// A click selects a booster, the next tap on the board uses it. One for each gameplay scene.
class BoosterManager : public engine::Component, public engine::SingleInstance<BoosterManager> {
 public:
  enum class BoosterState {
    InHammer,
    InAnvil,
    InBoxingGlove,
    InShuffle,
    InPaintBrushState,
    Busy,
    InGamePlay
  };

  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  // A new attempt: nothing is selected.
  void SceneReloadedSetups();

  // --- The buttons ---

  // Writes how many the player has.
  void UpdateBoosterCounts();
  // "+" when there is none.
  static std::string FormatCount(int count);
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
  void LiftButton(int slot, bool up);

  // --- A selection ---

  BoosterState CurrentState() const { return _currentState; }
  // A tap on the board while a booster is selected: uses it if that does something there.
  void CellTapped(Cell& cell);
  // For the back key: takes back a selection, and tells whether there was one.
  bool ShouldCancellSelectedItem();
  // The booster was taken out of the player's bag and is at work: the board takes no taps.
  void BeginUse();
  // The board takes its usual taps again.
  void SwitchToGamePlay();

  // --- Parts of the scene ---

  // Each in the order hammer, anvil, boxing glove, dice.
  std::vector<engine::Link<engine::Node>> BoosterButtons, LockImages;
  std::vector<engine::Link<engine::Label>> BoosterAmounts;
  std::vector<engine::Link<engine::Sprite>> BoosterImages;
  std::vector<engine::Link<SpriteButton>> AllButtons;
  // Shines behind the selected one.
  engine::Link<engine::Node> BoosterUseParticle;
  engine::Link<BoosterUseBackgroundPanel> BoosterBackground;
  // What acts on the board, and where it comes from.
  engine::Link<HammerBooster2D> Hammer2D;
  engine::Link<AnvilBooster> Anvil;
  engine::Link<BoxingGloveBooster> BoxingGlove;
  engine::Link<engine::Node> Dice, PaintBrush, HammerStartPosition, PaintBrushStartPosition;

 private:
  void SwitchToBoosterState(InventoryItemType itemType, BoosterState state);
  void MarkSelected(size_t slot);
  void SortButton(size_t slot, int buttonOrder, int pictureOrder);
  void UpdateBoosterButtonDisplay();
  void CreateNotEnoughResourcesDialog(InventoryItemType itemType);
  void HideSelection();

  BoosterState _currentState = BoosterState::InGamePlay;
  engine::Hold _hints;
  int _liftedSlot = -1;
};

}  // namespace game
