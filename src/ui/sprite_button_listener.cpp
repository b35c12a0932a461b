#include "ui/sprite_button_listener.h"

#include <utility>

#include "board/level.h"
#include "board/level_builder.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/touch.h"
#include "play/booster_manager.h"
#include "play/settings_panel.h"
#include "play/tutorial_manager.h"
#include "shell/log_manager.h"
#include "shell/tessary_native_tools.h"
#include "ui/dialog_manager.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<SpriteButtonListener> registered{"SpriteButtonListener"};

// Whoever taps a button twice doesn't want to close what the first tap has opened.
constexpr uint64_t FramesOfFurtherTaps = 30;

// Only a dialog that has opened since the loading screen came can be seen and wants an answer.
bool IsBehindLoadingScreen() {
  if (!LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return false;
  const DialogManager* dialogs = DialogManager::Instance();
  const Dialog* front = dialogs ? dialogs->GetActiveDialog() : nullptr;
  return !front || front->FrameCreated < LoadingScreenDisplayer::ShownSince();
}

}  // namespace

void SpriteButtonListener::OnLateFrame() {
  const engine::Input& input = engine::Input::Instance();
  if (!EnableClicks || TessaryNativeTools::ScreenLocked() || IsBehindLoadingScreen()) {
    _areThereActiveDialogs = false;  // nor does the touch close one when it ends later
    return LetGo(false);
  }
  if (input.BackPressed()) {
    LetGo(false);
    return BackButtonClicked();
  }
  const engine::Camera* camera = Host().Get<engine::Camera>();
  if (!camera) return;
  const engine::Touch& touch = input.Current();
  const engine::Vec2 position = camera->ToWorld(touch.Position);
  if (touch.Phase == engine::TouchPhase::Began) TouchStarted(position);
  if (touch.Phase == engine::TouchPhase::Moved) TouchMoved(position);
  if (touch.Phase == engine::TouchPhase::Ended) TouchEnded(position);
  if (touch.Phase == engine::TouchPhase::Canceled) LetGo(false);
}

void SpriteButtonListener::TouchStarted(engine::Vec2 position) {
  _areThereActiveDialogs = DialogManager::AreThereActiveDialogs();
  _firstTouchPosition = position;
  _touchInvalidated = false;
  const bool dialogs = _areThereActiveDialogs || TutorialManager::TutorialActive();
  _clickedButton = ButtonAt(position, dialogs ? SpriteButtonDialogTag : SpriteButtonTag);
  if (_clickedButton) _clickedButton->ButtonDown();
}

void SpriteButtonListener::TouchMoved(engine::Vec2 position) {
  if (_clickedButton && !IsOnClickedButton(position)) _clickedButton->ButtonUp(false);
}

void SpriteButtonListener::TouchEnded(engine::Vec2 position) {
  LastTouchUpPosition = position;
  if (_areThereActiveDialogs && !_clickedButton) CloseCurrentDialogOnOuterClick();
  LetGo(IsOnClickedButton(position) && !_touchInvalidated);
}

void SpriteButtonListener::LetGo(bool click) {
  const engine::Ref<BaseButton> button = std::exchange(_clickedButton, nullptr);
  if (button) button->ButtonUp(click);
}

bool SpriteButtonListener::IsOnClickedButton(engine::Vec2 position) const {
  return _clickedButton && ButtonAt(position, _clickedButton->Host().Tag) == _clickedButton.Get();
}

BaseButton* SpriteButtonListener::ButtonAt(engine::Vec2 position, std::string_view tag) {
  const engine::Box* box = engine::Box::At(position, {tag, ""});
  return box && box->Host().Tag == tag ? box->Host().Get<BaseButton>() : nullptr;
}

void SpriteButtonListener::InvalidateTouch() { _touchInvalidated = true; }

// A touch that begins or ends inside the dialog never closes it.
void SpriteButtonListener::CloseCurrentDialogOnOuterClick() const {
  const Dialog* dialog = DialogManager::Instance() ? DialogManager::Instance()->GetActiveDialog() : nullptr;
  if (!dialog || !dialog->CanCloseOnBlackPanelTouch()) return;
  if (engine::Loop::CurrentFrame() < dialog->FrameCreated + FramesOfFurtherTaps) return;
  const engine::Rect& bounds = dialog->DialogBounds;
  if (!bounds.Contains(_firstTouchPosition) && !bounds.Contains(LastTouchUpPosition))
    DialogManager::Instance()->CloseCurrentDialog();
}

void SpriteButtonListener::BackButtonClicked() {
  if (TessarySceneManager::IsInLoading() || LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return;
  DialogManager* dialogs = DialogManager::Instance();
  if (!dialogs || TutorialManager::TutorialActive()) return;
  const Level* level = LevelBuilder::ActiveLevel();
  if (level && level->IsGoalsCompleted()) return;
  if (Dialog* current = dialogs->GetActiveDialog()) {
    if (current->CanHandleBackButton()) current->Close();
    return;
  }
  if (DialogManager::AreThereActiveDialogs()) return;  // one is just closing
  if (level && (level->MovesLeft() <= 0 || level->LevelWon())) return;
  if (SettingsPanel* panel = SettingsPanel::Instance()) {
    if (panel->Showing) panel->SettingsClicked();
    if (panel->CurrentBoosterManager && panel->CurrentBoosterManager->ShouldCancellSelectedItem()) return;
  }
  dialogs->ShowDialog("QuitDialog");
}

}  // namespace game
