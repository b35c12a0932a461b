// Shows a tutorial over the board and lets through only the taps that it allows.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace engine {
class Box;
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

// Made by the level builder for a level that has a tutorial; goes when the tutorial ends, or with its
// attempt. It stands on the board: places are those of cells, (0, 0) is the lower left one.
class TutorialManager : public engine::Component, public engine::SingleInstance<TutorialManager> {
 public:
  TutorialManager();
  ~TutorialManager() override;
  void Describe(engine::Fields& fields) override;
  void OnDestroyed() override;

  // A tutorial runs: hints rest, and only the buttons of dialogs can be clicked.
  static bool TutorialActive() { return Instance() != nullptr; }
  // The tutorial of a level, or none (tutorial_table.cpp).
  static std::unique_ptr<TutorialBase> GetTutorialForLevel(int level);
  // A switch of the developers: tutorials also run in levels that were won before.
  static inline engine::PerRun<bool> ForceShowTutorials{false};
  // Whether a selected booster explains itself; off while a tutorial does that.
  static inline engine::PerRun<bool> ShowBoosterPanel{true};

  void Init(LevelBuilder& levelBuilder, std::unique_ptr<TutorialBase> tutorial);
  // Whether the tutorial allows a tap on the cell.
  bool CanClick(const Cell* touchedCell) const;
  // The tap was made: the next step.
  void Next(Cell* clickedCell, bool forced = false);
  void ContinueClicked();
  // A tap on the dark. One on a lit cell is the board's.
  void BackgroundClicked();
  const BaseButton* Dark() const;
  void RemoveSelf() { Host().Destroy(); }
  void RemoveLater();

  // --- What a step shows ---

  // The whole screen grows dark but for the cells that can be tapped.
  void BackgroundFadeIn();
  // The dark gives way for the most part, while the player watches what a tap does.
  void Dim();
  void HideBackground();
  void ShowHighlightCells();
  void ClearCellHighlights();
  // Whether a tap on the dark leads on.
  void EnableBackgroundButton();
  // A text (its key) at that place; with a button that leads on once the text stands, or with arrows that
  // point at the cells to be tapped.
  void ShowDialog(const std::string& term, engine::Vec2 place, bool showButton);
  void HideDialog();
  // A finger taps the cell.
  void ShowFinger(engine::Vec2 cell);
  void HideFinger();
  // One more arrow, at that distance from what it points at; 0 degrees point to the right. It swings away.
  void ShowArrow(const engine::Node& beside, engine::Vec3 distance, float degrees, float scale = 1);
  void HideArrows();
  // The goals stand above the dark.
  void ShowGoalHighlights();
  void HideGoalHighlights();
  // Draws pieces above the dark, and puts back those that are still there.
  void LiftItems(const std::vector<Cell*>& cells);
  void PutItemsBack();
  // Lifts the button of a booster and lets it be clicked; that leads on.
  void ShowBoosterHighlight(InventoryItemType booster);
  void HideBoosterHighlight();
  // Once nothing moves on the board any more, or nothing falls, and at least so many seconds later; left out
  // when the tutorial has gone on to another step by then.
  void WhenCalm(float seconds, std::function<void()> action);
  void WhenFallen(float seconds, std::function<void()> action);

  TessaryTopPanel* TopPanel() const;

  // --- Parts of its template ---

  engine::Link<engine::Mesh> BackImage;
  engine::Link<engine::Box> BackgroundCollider;
  const engine::Template* CellDisplayer = nullptr;
  const engine::Template* Arrow = nullptr;
  engine::Link<engine::Node> DialogPanel, ButtonPanel, RedPanel, Friend;
  engine::Link<engine::Label> TutorialText;
  engine::Link<engine::Node> FingerAnimationContainer;

 private:
  void CutHoles();
  void SetDarkness(float alpha);
  void FadeDarkness(float alpha);
  void LiftCharacter(bool up);
  void BoosterClicked();
  engine::Routine RunWhenOver(bool (*moves)(), float seconds, std::function<void()> action);
  engine::Routine RemoveNextFrame();

  engine::Ref<LevelBuilder> _levelBuilder;
  std::unique_ptr<TutorialBase> _currentTutorial;
  std::vector<engine::Ref<engine::Node>> _holes, _arrows;
  std::vector<std::pair<engine::Ref<Item>, Sorting>> _lifted;
  engine::Tween _fade, _pop;
  engine::Hold _buttons;
  float _darkness = 0;
  InventoryItemType _booster{};  // the one whose button is lifted
  bool _characterLifted = false;
};

}  // namespace game
