#include "board/tap_listener.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {
const engine::Register<TapListener> registered{"TapListener"};
}

void TapListener::TouchStarted(engine::Vec2 position) {
  Cell* cell = GetTouchedCell(position);
  _latestCell = cell;
  if (cell && !_tutorialManager) cell->ShowHighlight();
}

void TapListener::TouchMoved(engine::Vec2 position) {
  if (_tutorialManager) return;
  Cell* cell = GetTouchedCell(position);
  if (_latestCell == cell) return;
  _currentLevel->CurrentGrid->DisableHighlights();
  _latestCell = cell;
  if (cell) cell->ShowHighlight();
}

void TapListener::TouchCanceled() {
  _currentLevel->CurrentGrid->DisableHighlights();
  _latestCell = nullptr;
}

void TapListener::TouchEnded(engine::Vec2 position) {
  TouchCanceled();
  Cell* cell = GetTouchedCell(position);
  if (!cell || (_tutorialManager && !_tutorialManager->CanClick(cell))) return;
  const engine::Ref<TutorialManager> tutorial = _tutorialManager;
  _currentLevel->CurrentLevelBuilder->OnCellTapped(*cell);
  if (tutorial) tutorial->Next(cell);
}

}  // namespace game
