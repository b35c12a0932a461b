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
  const DialogManager* dialogs = DialogManager::Instance();
  const Dialog* dialog = dialogs ? dialogs->GetActiveDialog() : nullptr;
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
  Show();
}

void InputField::Open() {
  if (_open || !CanBeClicked || !IsLive()) return;
  if (*_current) (*_current)->Close();
  _current = this;
  _open = true;
  engine::Keyboard::Instance().Open(_text, ScreenArea(Host()));
  Show();
}

void InputField::Close() {
  if (!std::exchange(_open, false)) return;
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
  Show();
}

void InputField::OnFrame() {
  if (!_open) return;
  engine::Keyboard& keyboard = engine::Keyboard::Instance();
  const bool entered = keyboard.ConsumeEnter();
  if (!entered && !keyboard.ConsumeBack() && !ShouldClose()) return Read();
  Close();
  if (entered) OnSubmit();
}

// Whether the field has to close because the player has touched something else, or because a dialog covers
// the field's page. A touch outside the field's dialog only closes the field, not the dialog.
bool InputField::ShouldClose() const {
  if (Host().Tag == SpriteButtonListener::SpriteButtonTag && DialogManager::AreThereActiveDialogs())
    return true;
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
  const bool changed = typed != _text;
  if (changed) _text = typed;
  if (Show() || changed) OnValueChanged();
}

// Returns whether ShownText has changed.
bool InputField::Show() {
  std::string shown = _text;
  if (_open) shown += engine::Keyboard::Instance().Composition;
  Placeholder->Host().SetActive(shown.empty() && (KeepsPlaceholder || !_open));
  Caret->SetActive(_open);
  const bool changed = std::exchange(_shown, shown) != shown;
  if (changed) Label->SetPlain(std::move(shown));
  const engine::Vec2 end = Label->EndPosition();
  Caret->SetPosition(end);
  ScrollText(Label->Lines == 1 ? std::max(0.0f, end.x + CaretMargin - Label->Width) : 0);
  return changed;
}

void InputField::ScrollText(float slide) {
  engine::Node& text = Label->Host();
  text.SetPosition(text.Position() + engine::Vec3(_textOffset - slide, 0, 0));
  _textOffset = slide;
  engine::ClipArea& window = text.GetOrAdd<engine::ClipArea>();
  window.Size = {Label->Width + 2 * CaretMargin, 100};
  window.Offset = {Label->Width / 2 + slide, 0};
}

}  // namespace game
