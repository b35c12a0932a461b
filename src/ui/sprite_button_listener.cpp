#include "ui/sprite_button_listener.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/touch.h"
#include "ui/audio_manager.h"
#include "ui/close_button.h"
#include "ui/dialog_manager.h"
#include "ui/force_update_message.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"
#include "ui/time_to_read.h"

namespace game {
namespace {

const engine::Register<SpriteButtonListener> registered{"SpriteButtonListener"};

// Number of frames for which a dialog must have been open before a touch outside can close it.
constexpr uint64_t MinFramesBeforeClose = 30;

// Whether the loading screen is in front of everything else. Returns false if a dialog has opened in front of
// the loading screen.
bool IsBehindLoadingScreen() {
  if (!LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return false;
  const Dialog* front = DialogManager::GetActiveDialog();
  return !front || front->FrameCreated < LoadingScreenDisplayer::FrameShown();
}

// Returns the frontmost box at this position, or null. Ignores boxes with a tag other than `tag`. Boxes
// without any tag aren't buttons, but block touches to everything behind them.
engine::BoxCollider* BoxAt(engine::Vec2 position, std::string_view tag) {
  return engine::BoxCollider::At(position, {tag, ""});
}

BaseButton* ButtonOn(const engine::BoxCollider* box, std::string_view tag) {
  return box && box->Host().Tag == tag ? box->Host().Get<BaseButton>() : nullptr;
}

// Returns the object that claims touches on this button: its dialog, or the button itself if it isn't on a
// dialog. For a short time after a click, taps in the same place are reserved for this owner. If the buttons
// of a dialog had different owners, a quick second tap couldn't reach a button that has just replaced
// the first one.
const engine::Object& TouchOwnerOf(const BaseButton& button) {
  const Dialog* dialog = button.Host().GetInParents<Dialog>();
  return dialog ? static_cast<const engine::Object&>(*dialog) : button;
}

// Whether the player can use the buttons of this dialog, or those of a message inside it.
bool HasWorkingButtons(const Dialog& dialog) {
  return std::ranges::any_of(dialog.Host().GetAllInChildren<Dialog>(true), &Dialog::IsInteractive);
}

// Whether the player has had time to read the dialog. Until then, neither its close button nor the back key
// works (see TimeToRead).
bool IsTimeToReadOver(const Dialog& dialog) {
  const auto* closeButton = dialog.Host().GetInChildren<CloseButton>();
  return !closeButton || TimeToRead::IsOver(*closeButton);
}

void CloseWithBackKey(Dialog& dialog) {
  if (dialog.CanHandleBackButton() && HasWorkingButtons(dialog) && IsTimeToReadOver(dialog)) dialog.Close();
}

// Whether a dialog covers this button. While a dialog is open, only the buttons on it react.
bool IsBehindDialog(const BaseButton& button) {
  if (!DialogManager::AreThereActiveDialogs()) return false;
  const Dialog* front = DialogManager::GetActiveDialog();
  const bool isOnFront =
      front && (&button.Host() == &front->Host() || button.Host().IsDescendantOf(front->Host()));
  return !isOnFront;
}

}  // namespace

void SpriteButtonListener::OnLateFrame() {
  const engine::Input& input = engine::Input::Instance();
  if (IsBlockedByForceUpdate() && input.Current().Phase == engine::TouchPhase::Ended)
    ShowForceUpdateMessage();  // the player can only update the game
  if (_clickBlockers.IsHeld() || IsBlockedByForceUpdate() || IsBehindLoadingScreen()) {
    _touchedDialog = nullptr;  // the end of this touch must not close a dialog either
    return ReleaseButton(false);
  }
  if (input.IsBackPressed()) {
    ReleaseButton(false);
    return BackButtonClicked();
  }
  if (const engine::Camera* camera = Host().Get<engine::Camera>()) HandleTouch(input.Current(), *camera);
}

void SpriteButtonListener::HandleTouch(const engine::Touch& touch, const engine::Camera& camera) {
  switch (touch.Phase) {
    case engine::TouchPhase::Began:
      return TouchStarted(camera.ToWorld(touch.Position));
    case engine::TouchPhase::Moved:
      return TouchMoved(camera.ToWorld(touch.Position));
    case engine::TouchPhase::Ended:
      return TouchEnded(camera.ToWorld(touch.Position));
    case engine::TouchPhase::Canceled:
      return ReleaseButton(false);
    default:
      return;
  }
}

void SpriteButtonListener::TouchStarted(engine::Vec2 position) {
  _firstTouchPosition = position;
  _touchInvalidated = false;
  _pressedButton = nullptr;
  _touchedDialog = nullptr;
  const bool onlyDialogs = DialogManager::AreThereActiveDialogs() || _nonDialogBlockers.IsHeld();
  const char* tag = onlyDialogs ? SpriteButtonDialogTag : SpriteButtonTag;
  const engine::BoxCollider* box = BoxAt(position, tag);
  BaseButton* button = ButtonOn(box, tag);
  if (button && !IsBehindDialog(*button)) return PressButton(*button);
  // An open dialog, or a box that isn't a button, claims the touch, because unclaimed touches go to the
  // board.
  engine::Input& input = engine::Input::Instance();
  if (Dialog* dialog = DialogManager::GetActiveDialog()) {
    if (input.ClaimTouch(*dialog)) _touchedDialog = dialog;
  } else if (box) {
    input.ClaimTouch(*box);
  }
}

void SpriteButtonListener::PressButton(BaseButton& button) {
  const bool hasClaimed = engine::Input::Instance().ClaimTouch(TouchOwnerOf(button));
  if (!hasClaimed || !TimeToRead::IsOver(button)) return;
  _pressedButton = button;
  button.ButtonDown();
}

void SpriteButtonListener::TouchMoved(engine::Vec2 position) {
  if (_pressedButton && !IsOnPressedButton(position)) _pressedButton->ButtonUp(false);
}

void SpriteButtonListener::TouchEnded(engine::Vec2 position) {
  LastTouchUpPosition = position;
  if (_touchedDialog && _touchedDialog == DialogManager::GetActiveDialog()) CloseCurrentDialogOnOuterClick();
  // The button returns to its full size first. Otherwise, taps on its edge would miss it.
  if (_pressedButton) _pressedButton->ButtonUp(false);
  ReleaseButton(IsOnPressedButton(position) && !_touchInvalidated);
}

void SpriteButtonListener::ReleaseButton(bool click) {
  const engine::Ref<BaseButton> button = std::exchange(_pressedButton, nullptr);
  if (!button) return;
  if (click && button->CanBeClicked) engine::Input::Instance().ClaimNextTaps();
  button->ButtonUp(click);
}

bool SpriteButtonListener::IsOnPressedButton(engine::Vec2 position) const {
  // Since the touch began, a dialog may have opened, or the button's price may have changed.
  if (!_pressedButton || IsBehindDialog(*_pressedButton) || !TimeToRead::IsOver(*_pressedButton))
    return false;
  const std::string_view tag = _pressedButton->Host().Tag;
  return ButtonOn(BoxAt(position, tag), tag) == _pressedButton.Get();
}

void SpriteButtonListener::InvalidateTouch() { _touchInvalidated = true; }

// Closes the dialog after a tap outside of it. A touch that begins or ends inside the dialog never closes it.
void SpriteButtonListener::CloseCurrentDialogOnOuterClick() const {
  if (!_touchedDialog->CanCloseOnBlackPanelTouch()) return;
  if (engine::Loop::CurrentFrame() < _touchedDialog->FrameCreated + MinFramesBeforeClose) return;
  const engine::Rect& bounds = _touchedDialog->DialogBounds;
  if (bounds.Contains(_firstTouchPosition) || bounds.Contains(LastTouchUpPosition)) return;
  engine::Input::Instance().ClaimNextTaps();
  AudioManager::Play(AudioTag::UiClose, PlayMode::Multiple);
  DialogManager::Instance()->CloseCurrentDialog();
}

std::function<void()> SpriteButtonListener::BlockClicksUntil(std::function<void()> action) {
  return [hold = std::make_shared<engine::Hold>(BlockClicks()), action = std::move(action)] {
    hold->Release();
    if (action) action();
  };
}

engine::Hold SpriteButtonListener::BlockAllButDialogs() {
  return Instance() ? Instance()->_nonDialogBlockers.Take() : engine::Hold();
}

void SpriteButtonListener::BackButtonClicked() {
  if (TessarySceneManager::IsInLoading() || LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return;
  const SpriteButtonListener* listener = Instance();
  DialogManager* dialogs = DialogManager::Instance();
  const bool isKeyDisabled =
      listener && (listener->_nonDialogBlockers.IsHeld() || listener->BackKey.IsDisabled());
  if (!dialogs || isKeyDisabled) return;
  if (Dialog* dialog = DialogManager::GetActiveDialog()) return CloseWithBackKey(*dialog);
  if (DialogManager::AreThereActiveDialogs()) return;  // a dialog is still closing
  const bool hasSceneHandledIt = listener && listener->BackKey.OnPressed();
  if (!hasSceneHandledIt) dialogs->ShowDialog("QuitDialog");
}

}  // namespace game
