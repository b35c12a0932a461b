#include "play/tutorial_manager.h"

#include <algorithm>

#include "board/level_builder.h"
#include "engine/node.h"
#include "play/tutorial_base.h"

namespace game {
namespace {
const engine::Register<TutorialManager> registered{"TutorialManager"};
}

TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

// No level has a tutorial yet.
std::unique_ptr<TutorialBase> TutorialManager::GetTutorialForLevel(int level) { return nullptr; }

void TutorialManager::Init(LevelBuilder& levelBuilder, std::unique_ptr<TutorialBase> tutorial) {
  _levelBuilder = levelBuilder;
  _currentTutorial = std::move(tutorial);
  _currentTutorial->Init(*this);
}

bool TutorialManager::CanClick(const Cell* touchedCell) const {
  if (!_currentTutorial) return true;
  const auto& allowed = _currentTutorial->HighlightCells;
  return std::find(allowed.begin(), allowed.end(), touchedCell) != allowed.end();
}

void TutorialManager::Next(Cell* clickedCell, bool forced) {
  if (_currentTutorial) _currentTutorial->Next(clickedCell, forced);
}

void TutorialManager::RemoveSelf() { Host().Destroy(); }

void TutorialBase::Next(Cell* clickedCell, bool forced) {
  if (!IsInteractable && !forced) return;
  ++CurrentStep;
  Process(clickedCell);
}

}  // namespace game
