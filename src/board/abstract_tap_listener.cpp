#include "board/abstract_tap_listener.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "play/tutorial_manager.h"
#include "shell/tessary_native_tools.h"
#include "ui/dialog_manager.h"
#include "ui/loading_screen_displayer.h"

namespace game {
using engine::TouchPhase;

void AbstractTapListener::Describe(engine::Fields& fields) { fields("TouchCamera", TouchCamera); }

void AbstractTapListener::ResetCount(Level& level) {
  BlockRequests.Reset();
  _currentLevel = level;
}

void AbstractTapListener::RegisterTutorial(TutorialManager* tutorialManager) {
  _tutorialManager = tutorialManager;
}

void AbstractTapListener::OnFrame() {
  if (BlockRequests.Held() || !_currentLevel || FallManager::AreThereMechanicAnimations()) return;
  if (DialogManager::AreThereActiveDialogs() || LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return;
  if (TessaryNativeTools::ScreenLocked()) return;
  const engine::Touch& touch = engine::Input::Instance().Current();
  if (touch.Phase == TouchPhase::None) return;
  if (touch.Phase == TouchPhase::Began) {
    WaitFirstUntap = false;  // the touch that it meant was over already
    return TouchStarted(touch.Position);
  }
  if (std::exchange(WaitFirstUntap, false)) return;
  if (touch.Phase == TouchPhase::Moved || touch.Phase == TouchPhase::Held) return TouchMoved(touch.Position);
  TouchEnded(touch.Position);
}

Cell* AbstractTapListener::GetTouchedCell(engine::Vec2 position) const {
  const engine::Box* box = engine::Box::At(TouchCamera->ToWorld(position), {"Cell"});
  return box ? box->Host().Get<Cell>() : nullptr;
}

}  // namespace game
