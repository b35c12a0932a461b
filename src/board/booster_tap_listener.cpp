#include "board/booster_tap_listener.h"

#include <utility>

#include "board/cell.h"
#include "engine/fields.h"
#include "play/booster_manager.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {
const engine::Register<BoosterTapListener> registered{"BoosterTapListener"};
}

void BoosterTapListener::Describe(engine::Fields& fields) {
  AbstractTapListener::Describe(fields);
  fields("CurrentBoosterManager", CurrentBoosterManager);
}

void BoosterTapListener::TouchStarted(engine::Vec2 position) { _startedOutside = !GetTouchedCell(position); }

void BoosterTapListener::TouchCanceled() { _startedOutside = false; }

// Uses the selected booster on the cell where the finger is lifted. Ignores touches that began outside the
// board, because the player may be trying to drag another booster from its button onto the board.
void BoosterTapListener::TouchEnded(engine::Vec2 position) {
  const bool startedOutside = std::exchange(_startedOutside, false);
  Cell* cell = GetTouchedCell(position);
  if (startedOutside || !cell || (_tutorialManager && !_tutorialManager->CanClick(cell))) return;
  const engine::Ref<TutorialManager> tutorial = _tutorialManager;
  CurrentBoosterManager->CellTapped(*cell);
  if (tutorial) tutorial->Next(cell);
}

}  // namespace game
