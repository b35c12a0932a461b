#include "play/booster_manager.h"

namespace game {
namespace {
const engine::Register<BoosterManager> registered{"BoosterManager"};
}

// The boosters stand below the board, but none can be selected yet.
void BoosterManager::CellTapped(Cell& cell) {}
void BoosterManager::EnableButtons() {}
void BoosterManager::DisableButtons(bool useDisabledColorOfButton) {}
bool BoosterManager::ShouldCancellSelectedItem() { return false; }

}  // namespace game
