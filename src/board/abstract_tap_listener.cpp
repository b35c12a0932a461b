#include "board/abstract_tap_listener.h"

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tap_listener.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "play/tutorial_manager.h"
#include "ui/base_button.h"
#include "ui/dialog_manager.h"
#include "ui/force_update_message.h"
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
  const engine::Touch& touch = engine::Input::Instance().Current();
  if (!_currentLevel || touch.Phase == TouchPhase::None) return;
  if (touch.Phase == TouchPhase::Began) _touchNumber = touch.Number;
  if (_touchNumber != touch.Number) return;
  if (IsBoardTouch()) return HandleTouch(touch);
  _touchNumber = 0;
  TouchCanceled();
}

void AbstractTapListener::HandleTouch(const engine::Touch& touch) {
  const bool isBlocked = BlockRequests.IsHeld() || FallManager::AreThereMechanicAnimations();
  if (touch.Phase == TouchPhase::Canceled || (isBlocked && touch.Phase == TouchPhase::Ended))
    return TouchCanceled();
  if (isBlocked) return;
  if (touch.Phase == TouchPhase::Began) return TouchStarted(touch.Position);
  if (touch.Phase == TouchPhase::Ended) return TouchEnded(touch.Position);
  TouchMoved(touch.Position);
}

// Whether the current touch belongs to the board. Checked in every frame, because a button may claim the
// touch after the board has seen it. A touch claimed by a tutorial's dark overlay still counts, because the
// overlay also covers the cells that the player has to tap.
bool AbstractTapListener::IsBoardTouch() const {
  const bool isCovered = DialogManager::AreThereActiveDialogs() ||
                         LoadingScreenDisplayer::IsLoadingBeingDiplayed() || IsBlockedByForceUpdate();
  const BaseButton* overlay = _tutorialManager ? _tutorialManager->GetBackgroundButton() : nullptr;
  return !isCovered && engine::Input::Instance().IsFreeFor(overlay);
}

Cell* AbstractTapListener::GetTouchedCell(engine::Vec2 position) const {
  const engine::BoxCollider* box = engine::BoxCollider::At(TouchCamera->ToWorld(position), {"Cell"});
  return box ? box->Host().Get<Cell>() : nullptr;
}

InputBlocker BlockInput() {
  InputBlocker blocker;
  if (auto* taps = TapListener::Instance()) blocker.Taps = taps->IncreaseBlockRequests();
  if (auto* taps = BoosterTapListener::Instance()) blocker.Boosters = taps->IncreaseBlockRequests();
  return blocker;
}

}  // namespace game
