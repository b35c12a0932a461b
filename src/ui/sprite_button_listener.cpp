#include "ui/sprite_button_listener.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/touch.h"
#include "shell/audio_manager.h"
#include "shell/tessary_native_tools.h"
#include "ui/close_button.h"
#include "ui/dialog_manager.h"
#include "ui/loading_screen_displayer.h"
#include "ui/tessary_scene_manager.h"
#include "ui/time_to_read.h"

namespace game {
namespace {

const engine::Register<SpriteButtonListener> registered{"SpriteButtonListener"};

// Nobody wants to close what has only just come.
constexpr uint64_t FramesToSeeADialog = 30;

// Only a dialog that has opened since the loading screen came can be seen and wants an answer.
bool IsBehindLoadingScreen() {
  if (!LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return false;
  const DialogManager* dialogs = DialogManager::Instance();
  const Dialog* front = dialogs ? dialogs->GetActiveDialog() : nullptr;
  return !front || front->FrameCreated < LoadingScreenDisplayer::ShownSince();
}

// What can be touched there: something with that tag, or a sheet that covers what lies behind it.
engine::Box* BoxAt(engine::Vec2 position, std::string_view tag) {
  return engine::Box::At(position, {tag, ""});
}

BaseButton* ButtonOn(const engine::Box* box, std::string_view tag) {
  return box && box->Host().Tag == tag ? box->Host().Get<BaseButton>() : nullptr;
}

// Within a dialog, whatever comes up under the finger may be tapped at once: the other half of a switch.
const engine::Object& OwnerOf(const BaseButton& button) {
  const Dialog* dialog = button.Host().GetAbove<Dialog>();
  return dialog ? static_cast<const engine::Object&>(*dialog) : button;
}

Dialog* DialogInFront() {
  return DialogManager::Instance() ? DialogManager::Instance()->GetActiveDialog() : nullptr;
}

// Its own buttons work, or those of a message that has come up on it.
bool CanBeUsed(const Dialog& dialog) {
  return std::ranges::any_of(dialog.Host().GetAllBelow<Dialog>(true), &Dialog::Answers);
}

// The back key does what the cross does, and waits as long.
bool CrossAnswers(const Dialog& dialog) {
  const auto* cross = dialog.Host().GetBelow<CloseButton>();
  return !cross || TimeToRead::IsOver(*cross);
}

// While a dialog is open, only what stands on it answers.
bool IsBehindDialog(const BaseButton& button) {
  if (!DialogManager::AreThereActiveDialogs()) return false;
  const Dialog* front = DialogInFront();
  const engine::Node* node = front ? &button.Host() : nullptr;
  while (node && node != &front->Host()) node = node->Parent();
  return !node;
}

}  // namespace

void SpriteButtonListener::OnLateFrame() {
  const engine::Input& input = engine::Input::Instance();
  if (TessaryNativeTools::ScreenLocked() && input.Current().Phase == engine::TouchPhase::Ended)
    TessaryNativeTools::Instance()->ShowForceUpdateMessage();  // nothing else is left to the player
  if (_noClicks.Held() || TessaryNativeTools::ScreenLocked() || IsBehindLoadingScreen()) {
    _touchedDialog = nullptr;  // nor does the touch close one when it ends later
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
  _firstTouchPosition = position;
  _touchInvalidated = false;
  _clickedButton = nullptr;
  _touchedDialog = nullptr;
  engine::Input& input = engine::Input::Instance();
  const bool dialogs = DialogManager::AreThereActiveDialogs() || _onlyDialogs.Held();
  const char* tag = dialogs ? SpriteButtonDialogTag : SpriteButtonTag;
  const engine::Box* box = BoxAt(position, tag);
  if (BaseButton* button = ButtonOn(box, tag); button && !IsBehindDialog(*button)) {
    if (!input.Take(OwnerOf(*button)) || !TimeToRead::IsOver(*button)) return;
    _clickedButton = button;
    button->ButtonDown();
  } else if (Dialog* dialog = DialogInFront()) {
    if (input.Take(*dialog)) _touchedDialog = dialog;
  } else if (box) {
    input.Take(*box);
  }
}

void SpriteButtonListener::TouchMoved(engine::Vec2 position) {
  if (_clickedButton && !IsOnClickedButton(position)) _clickedButton->ButtonUp(false);
}

void SpriteButtonListener::TouchEnded(engine::Vec2 position) {
  LastTouchUpPosition = position;
  if (_touchedDialog && _touchedDialog == DialogInFront()) CloseCurrentDialogOnOuterClick();
  LetGo(IsOnClickedButton(position) && !_touchInvalidated);
}

void SpriteButtonListener::LetGo(bool click) {
  const engine::Ref<BaseButton> button = std::exchange(_clickedButton, nullptr);
  if (!button) return;
  if (click && button->CanBeClicked) engine::Input::Instance().Spend();
  button->ButtonUp(click);
}

bool SpriteButtonListener::IsOnClickedButton(engine::Vec2 position) const {
  if (!_clickedButton) return false;
  const std::string_view tag = _clickedButton->Host().Tag;
  return ButtonOn(BoxAt(position, tag), tag) == _clickedButton.Get();
}

void SpriteButtonListener::InvalidateTouch() { _touchInvalidated = true; }

// A touch that begins or ends inside the dialog never closes it.
void SpriteButtonListener::CloseCurrentDialogOnOuterClick() const {
  if (!_touchedDialog->CanCloseOnBlackPanelTouch()) return;
  if (engine::Loop::CurrentFrame() < _touchedDialog->FrameCreated + FramesToSeeADialog) return;
  const engine::Rect& bounds = _touchedDialog->DialogBounds;
  if (bounds.Contains(_firstTouchPosition) || bounds.Contains(LastTouchUpPosition)) return;
  engine::Input::Instance().Spend();
  AudioManager::Play(AudioTag::UiClose, PlayMode::Multiple);
  DialogManager::Instance()->CloseCurrentDialog();
}

std::function<void()> SpriteButtonListener::HoldClicksUntil(std::function<void()> action) {
  return [hold = std::make_shared<engine::Hold>(HoldClicks()), action = std::move(action)] {
    hold->Release();
    if (action) action();
  };
}

engine::Hold SpriteButtonListener::HoldAllButDialogs() {
  return Instance() ? Instance()->_onlyDialogs.Take() : engine::Hold();
}

void SpriteButtonListener::BackButtonClicked() {
  if (TessarySceneManager::IsInLoading() || LoadingScreenDisplayer::IsLoadingBeingDiplayed()) return;
  const SpriteButtonListener* scene = Instance();
  DialogManager* dialogs = DialogManager::Instance();
  if (!dialogs || (scene && (scene->_onlyDialogs.Held() || scene->BackKey.Rests()))) return;
  if (Dialog* current = dialogs->GetActiveDialog()) {
    if (current->CanHandleBackButton() && CanBeUsed(*current) && CrossAnswers(*current)) current->Close();
    return;
  }
  if (DialogManager::AreThereActiveDialogs()) return;  // one is just closing
  if (!scene || !scene->BackKey.Answer()) dialogs->ShowDialog("QuitDialog");
}

}  // namespace game
