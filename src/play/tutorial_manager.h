// Shows a tutorial over the board and allows only the taps that the tutorial asks for.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace engine {
class BoxCollider;
class Label;
class Mesh;
class Sprite;
class Template;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;
class BaseButton;
class Cell;
class Item;
class LevelBuilder;
class TessaryTopPanel;
class TutorialBase;

// Runs the tutorial of a level. Created by the level builder, and destroyed when the tutorial or the attempt
// ends. Positions are in cells of the board: (0, 0) is the lower left cell.
class TutorialManager : public engine::Component, public engine::SingleInstance<TutorialManager> {
 public:
  TutorialManager();
  ~TutorialManager() override;
  void Describe(engine::Fields& fields) override;
  void OnDestroyed() override;

  // Whether a tutorial is running. During a tutorial, there are no hints, and only the buttons of dialogs and
  // of the tutorial can be clicked.
  static bool TutorialActive() { return Instance() != nullptr; }
  // Returns the tutorial of a level. Null if the level has none, or if its tutorial is about a booster and
  // shouldn't be shown now. Defined in tutorial_table.cpp.
  static std::unique_ptr<TutorialBase> GetTutorialForLevel(int level);
  // Developer switch. While it is on, tutorials are also shown in levels that were won before, but tutorials
  // about boosters are never shown.
  static inline engine::PerRun<bool> ForceShowTutorials{false};
  // Whether selecting a booster shows its explanation. Off during the tutorial about the hammer.
  static inline engine::PerRun<bool> ShowBoosterPanel{true};

  void Init(LevelBuilder& levelBuilder, std::unique_ptr<TutorialBase> tutorial);
  // Whether the tutorial allows a tap on the cell.
  bool CanClick(const Cell* touchedCell) const;
  // Called after an allowed tap. Moves on to the next step.
  void Next(Cell* clickedCell, bool forced = false);
  void ContinueClicked();
  // Called when the dimmed area is tapped. Ignores taps on highlighted cells, because the board handles them.
  void BackgroundClicked();
  const BaseButton* GetBackgroundButton() const;
  void RemoveSelf() { Host().Destroy(); }
  void RemoveLater();

  // --- Content of a step ---

  // Dims the whole screen except for the cells cut out by ShowHighlightCells.
  void BackgroundFadeIn();
  // Dims the screen only slightly, so that the player can watch the effect of a tap.
  void LightenBackground();
  // Lets the dark overlay fade out. The highlighted cells stay bright.
  void ClearCellHighlights();
  void ShowHighlightCells();
  // Lets a tap on the dimmed area lead to the next step.
  void EnableBackgroundButton();
  // Shows the tutorial's message at the given position. `term`: key of the text. `showButton`: adds a button
  // that leads to the next step. Without this button, arrows point at the cells to be tapped.
  void ShowDialog(const std::string& term, engine::Vec2 position, bool showButton);
  void HideDialog();
  // Shows a finger that taps the cell.
  void ShowFinger(engine::Vec2 cell);
  void HideFinger();
  // Adds an arrow that moves back and forth. `offset`: position of the arrow relative to `target`.
  // `degrees`: direction in which the arrow points; 0 is right.
  void ShowArrow(const engine::Node& target, engine::Vec3 offset, float degrees, float scale = 1);
  void HideArrows();
  // ShowGoalHighlights draws the goals above the dark overlay. HideGoalHighlights restores their drawing
  // order.
  void ShowGoalHighlights();
  void HideGoalHighlights();
  // BringItemsToFront draws the pieces in these cells above the dark overlay. RestoreItemOrder restores the
  // drawing order of those that still exist.
  void BringItemsToFront(const std::vector<Cell*>& cells);
  void RestoreItemOrder();
  // Draws the button of a booster above the dark overlay and enables it. A click leads to the next step.
  void ShowBoosterHighlight(InventoryItemType booster);
  void HideBoosterHighlight();
  // Waits for `minSeconds`, then until nothing moves on the board, and calls `action`. Skips the call if the
  // tutorial has moved on to another step by then.
  void RunWhenSettled(float minSeconds, std::function<void()> action);
  // Like RunWhenSettled, but waits only for falling pieces.
  void RunWhenLanded(float minSeconds, std::function<void()> action);

  TessaryTopPanel* TopPanel() const;

  engine::Link<engine::Mesh> BackImage;  // dark overlay of the current step; invisible at first

  // --- Parts of the tutorial's template ---

  const engine::Template* Overlay = nullptr;
  engine::Link<engine::BoxCollider> BackgroundCollider, TextCollider;
  const engine::Template* CellDisplayer = nullptr;
  const engine::Template* Arrow = nullptr;
  engine::Link<engine::Node> DialogPanel, ButtonPanel, RedPanel, Friend;
  engine::Link<engine::Label> TutorialText;
  engine::Link<engine::Node> FingerAnimationContainer;

 private:
  void CreateOverlay();
  void RebuildOverlay(const std::vector<Cell*>& litCells);
  void ShowFriend(bool hasRoom);
  void SetCharacterInFront(bool inFront);
  void BoosterClicked();
  engine::Routine RunLater(bool (*isMoving)(), float minSeconds, std::function<void()> action);
  engine::Routine RemoveNextFrame();

  engine::Ref<LevelBuilder> _levelBuilder;
  std::unique_ptr<TutorialBase> _currentTutorial;
  std::vector<engine::Ref<engine::Node>> _arrows;
  std::vector<engine::Ref<Item>> _itemsInFront;
  engine::Tween _pop;
  engine::Hold _buttonBlocker;
  InventoryItemType _booster{};  // booster whose button is above the dark overlay
  bool _isCharacterInFront = false;
};

}  // namespace game
