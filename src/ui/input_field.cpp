#include "ui/input_field.h"

#include <algorithm>
#include <utility>

#include "engine/camera.h"
#include "engine/clip_area.h"
#include "engine/collider.h"
#include "engine/keyboard.h"
#include "engine/label.h"
#include "engine/touch.h"
#include "engine/utf8.h"
#include "shell/camera_helper.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

const engine::Register<InputField> registered{"InputField"};

constexpr float CaretMargin = 0.1f;
constexpr float UnlimitedHeight = 100;  // of the clip area, which only cuts off the sides of the text

// Returns the field's area in window pixels. Empty if there is no camera, or no collider on the field.
engine::Rect ScreenArea(const engine::Node& field) {
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  const engine::BoxCollider* box = field.Get<engine::BoxCollider>();
  if (!camera || !box) return {};
  const engine::Vec3 half(box->Size * 0.5f, 0), middle(box->Offset, 0);
  return {camera->ToScreen(field.ToWorld(middle - half)), camera->ToScreen(field.ToWorld(middle + half))};
}

// Whether a touch at this place would close the dialog and discard everything that was typed in it.
bool IsOutsideDialog(engine::Vec2 position) {
  const Dialog* dialog = DialogManager::GetActiveDialog();
  return dialog && !dialog->DialogBounds.Contains(position) &&
         !engine::BoxCollider::At(position, {SpriteButtonListener::SpriteButtonDialogTag});
}

}  // namespace

void InputField::Describe(engine::Fields& fields) {
  BaseButton::Describe(fields);
  fields("Label", Label);
  fields("Placeholder", Placeholder);
  fields("Caret", Caret);
  fields("CharacterLimit", CharacterLimit);
  fields("StaysOpen", StaysOpen);
  fields("KeepsPlaceholder", KeepsPlaceholder);
  fields("OnValueChanged", OnValueChanged);
  fields("OnSubmit", OnSubmit);
}

void InputField::OnStart() {
  Label->LastLines = true;
  RefreshText();
}

void InputField::Open() {
  if (_open || !CanBeClicked || !IsLive()) return;
  if (*_current) (*_current)->Close();
  _current = this;
  _open = true;
  engine::Keyboard::Instance().Open(_text, ScreenArea(Host()));
  RefreshText();
}

void InputField::Close() {
  if (!_open) return;
  _open = false;
  engine::Keyboard::Instance().Close();
  Read();
}

void InputField::EnableInput(bool enabled) {
  CanBeClicked = enabled;
  if (!enabled) Close();
}

void InputField::SetText(std::string text) {
  _text = std::move(text);
  if (_open) engine::Keyboard::Instance().Text = _text;
  RefreshText();
}

void InputField::OnFrame() {
  if (!_open) return;
  engine::Keyboard& keyboard = engine::Keyboard::Instance();
  const bool isSubmitted = keyboard.ConsumeEnter();
  const bool isEnded = isSubmitted || keyboard.ConsumeBack() || IsBehindDialog() || HandleTouchOutside();
  if (!isEnded) return Read();
  Close();
  if (isSubmitted) OnSubmit();
}

// Whether the field is on a page that a dialog covers.
bool InputField::IsBehindDialog() const {
  return Host().Tag == SpriteButtonListener::SpriteButtonTag && DialogManager::AreThereActiveDialogs();
}

// Returns whether the player has just touched something else, which ends the input. A touch outside the
// field's dialog is claimed, so that it only closes the field, not the dialog.
bool InputField::HandleTouchOutside() const {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (StaysOpen || !camera || touch.Phase != engine::TouchPhase::Began) return false;
  const engine::BoxCollider* box = Host().Get<engine::BoxCollider>();
  const engine::Vec2 position = camera->ToWorld(touch.Position);
  if (box && box->Contains(position)) return false;
  if (IsOutsideDialog(position)) engine::Input::Instance().ClaimTouch(*this);
  return true;
}

// Reads the typed text, once per frame. A character may arrive in several parts between two frames. It is
// complete when this is called, so the character limit can't cut it in two.
void InputField::Read() {
  std::string& typed = engine::Keyboard::Instance().Text;
  if (CharacterLimit) typed.resize(engine::TruncateText(typed, CharacterLimit).size());
  const bool hasTextChanged = typed != _text;
  if (hasTextChanged) _text = typed;
  const bool hasShownTextChanged = RefreshText();
  if (hasTextChanged || hasShownTextChanged) OnValueChanged();
}

// Updates the label, the placeholder and the caret. Returns whether ShownText has changed.
bool InputField::RefreshText() {
  std::string text = _text;
  if (_open) text += engine::Keyboard::Instance().Composition();
  Placeholder->Host().SetActive(text.empty() && (KeepsPlaceholder || !_open));
  Caret->SetActive(_open);
  const bool hasChanged = text != _shownText;
  if (hasChanged) {
    _shownText = text;
    Label->SetPlain(std::move(text));
  }
  const engine::Vec2 end = Label->EndPosition();
  Caret->SetPosition(end);
  const float hiddenWidth = std::max(0.0f, end.x + CaretMargin - Label->Width);
  ScrollText(Label->Lines == 1 ? hiddenWidth : 0);
  return hasChanged;
}

// Shifts the text to the left by `offset`, and hides what is outside the field.
void InputField::ScrollText(float offset) {
  engine::Node& text = Label->Host();
  text.SetPosition(text.Position() + engine::Vec3(_textOffset - offset, 0, 0));
  _textOffset = offset;
  engine::ClipArea& window = text.GetOrAdd<engine::ClipArea>();
  window.Size = {Label->Width + 2 * CaretMargin, UnlimitedHeight};
  window.Offset = {Label->Width / 2 + offset, 0};
}

}  // namespace game
