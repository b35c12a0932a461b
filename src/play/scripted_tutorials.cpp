#include "play/scripted_tutorials.h"

#include "board/cell.h"
#include "engine/format.h"
#include "engine/node.h"
#include "items/special_item.h"
#include "play/tessary_top_panel.h"
#include "play/tutorial_manager.h"
#include "shell/stay_beside.h"

namespace game {
using engine::Vec2;
using engine::Vec3;

namespace {

// Position of the arrow below the goals, in the local coordinates of their panel.
constexpr Vec3 GoalArrowPosition{0, -1.35f, 0};
constexpr float GoalTextDistance = 2.2f;

// Minimum number of seconds from a tap until the next cells can be tapped, and until the next explanation
// appears.
constexpr float NextTapDelay = 0.15f, NextTextDelay = 0.6f, SpecialItemTextDelay = 0.4f;

Vec2 PositionOf(const Cell& cell) { return {float(cell.X), float(cell.Y)}; }

}  // namespace

void ScriptedTutorial::HideAll() {
  TutorialManager& manager = Manager();
  manager.ClearCellHighlights();  // needs HighlightCells
  HighlightCells.clear();
  IsInteractable = false;
  manager.HideFinger();
  manager.HideArrows();
  manager.HideDialog();
}

void ScriptedTutorial::ShowExplanation(const std::string& term, TextPosition position, Vec2 finger) {
  Manager().BackgroundFadeIn();
  Manager().ShowDialog(term, {position.X, position.Y.value_or(GetTextY())}, false);
  Manager().ShowFinger(finger);
}

void ScriptedTutorial::ShowTapHint(const std::string& term, std::string_view cells, Vec2 finger,
                                   TextPosition textPosition) {
  HideAll();
  CreateCells(cells);
  Manager().ShowHighlightCells();
  if (CurrentStep == 1) return ShowExplanation(term, textPosition, finger);
  // Later steps first let the player watch the effect of the last tap.
  Manager().LightenBackground();
  Manager().RunWhenLanded(NextTapDelay, [this] { IsInteractable = true; });
  Manager().RunWhenSettled(NextTextDelay, [=, this] { ShowExplanation(term, textPosition, finger); });
}

void ScriptedTutorial::PointAtSpecialItem(const std::string& term, Cell& tappedCell,
                                          TextPosition textPosition) {
  HideAll();
  Item* item = tappedCell.HasItem() ? tappedCell.CurrentItem() : nullptr;
  if (!item || !item->IsSpecialItem()) return RemoveTutorial();
  Manager().RunWhenSettled(SpecialItemTextDelay, [=, this, created = engine::Ref<Item>(*item)] {
    Cell* cell = created ? created->CurrentCell() : nullptr;
    if (!cell) return RemoveTutorial();
    HighlightCells = {cell};
    Manager().BringItemsToFront(HighlightCells);
    ShowExplanation(term, textPosition, PositionOf(*cell));
  });
}

void ScriptedTutorial::ExplainGoals() {
  HideAll();
  Manager().RunWhenSettled(0, [this] {
    TutorialManager& manager = Manager();
    const TessaryTopPanel* panel = manager.TopPanel();
    if (!panel) return RemoveTutorial();
    const engine::Node& goals = *panel->GoalPanelReference;
    manager.BackgroundFadeIn();
    manager.ShowGoalHighlights();
    manager.EnableBackgroundButton();
    manager.ShowDialog("Tutorial_0001_2", {0, 0}, true);
    StayBeside::Put(*manager.DialogPanel, goals, GoalArrowPosition - Vec3(0, GoalTextDistance, 0));
    manager.ShowArrow(goals, GoalArrowPosition, 90);
  });
}

// Levels 1 and 2: groups and rockets.
void TapTutorial::Process(Cell* clickedCell) {
  const size_t index = size_t(CurrentStep - 1);
  if (index > _steps.size()) return RemoveTutorial();
  if (index == _steps.size()) return ExplainGoals();
  const Step& step = _steps[index];
  constexpr TextPosition besideCells{};
  if (!step.Cells.empty()) return ShowTapHint(step.Term, step.Cells, step.Finger, besideCells);
  // In steps without cells, the player fires the special item that the last tap has created.
  if (!clickedCell) return RemoveTutorial();
  PointAtSpecialItem(step.Term, *clickedCell, besideCells);
}

// Levels 3 and 4: bombs and disco balls.
void SpecialItemTutorial::Process(Cell* clickedCell) {
  const auto term = [this] { return engine::Format("Tutorial_{0:0000}_{1}", _content.Level, CurrentStep); };
  if (CurrentStep == 1)
    ShowTapHint(term(), _content.Cells, {4, 4}, _content.FirstTextPosition);
  else if (CurrentStep == 2 && clickedCell)
    PointAtSpecialItem(term(), *clickedCell, _content.SecondTextPosition);
  else
    RemoveTutorial();
}

// Level 5: combining special items.
void Tutorial5::Process(Cell* clickedCell) {
  if (CurrentStep > 1) return RemoveTutorial();
  TutorialManager& manager = Manager();
  CreateCells(ReservedCells());
  manager.BringItemsToFront(HighlightCells);
  manager.BackgroundFadeIn();
  manager.ShowDialog("Tutorial_0005", {4, 6}, false);
  manager.ShowFinger({4, 4});
}

// Level 9: ducks.
void Tutorial9::Process(Cell* clickedCell) {
  if (CurrentStep > 1) return RemoveTutorial();
  TutorialManager& manager = Manager();
  CreateCells(ReservedCells());
  manager.BringItemsToFront(HighlightCells);
  manager.ShowGoalHighlights();
  manager.BackgroundFadeIn();
  manager.EnableBackgroundButton();
  manager.ShowDialog("Tutorial_0009", {4, 4}, true);
  for (const Cell* duck : HighlightCells)
    manager.ShowArrow(manager.Host(), {float(duck->X), 6.6f, 0}, -90, 0.75f);
}

// Level 15: bubbles. Stays at its step until a tap has popped a bubble.
void Tutorial15::Next(Cell* clickedCell, bool forced) {
  if (clickedCell && clickedCell->LastBubbleRemoved == 0) return;
  ++CurrentStep;
  Process(clickedCell);
}

void Tutorial15::Process(Cell* clickedCell) {
  if (CurrentStep > 1) return RemoveTutorial();
  ShowTapHint("Tutorial_0015", ReservedCells(), {3, 3}, {3, 7});
}

}  // namespace game
