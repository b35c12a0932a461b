#include "devtools/value_slider.h"

#include <algorithm>
#include <cmath>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/touch.h"
#include "shell/camera_helper.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

const engine::Register<ValueSlider> registered{"ValueSlider"};

constexpr float DragThreshold = 10;  // pixels

}  // namespace

void ValueSlider::Describe(engine::Fields& fields) {
  fields("Knob", Knob);
  fields("Left", Left);
  fields("Right", Right);
  fields("OnChange", OnChange);
}

float ValueSlider::Value() const { return (Knob->Position().x - Left) / (Right - Left); }

void ValueSlider::SetValue(float value) {
  const float x = std::lerp(Left, Right, std::clamp(value, 0.0f, 1.0f));
  Knob->SetPosition(engine::Vec2(x, Knob->Position().y));
}

void ValueSlider::OnFrame() {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (touch.Phase == engine::TouchPhase::None || !camera) return;
  const engine::Vec2 worldPosition = camera->ToWorld(touch.Position);
  if (touch.Phase == engine::TouchPhase::Began)
    BeginTouch(touch, worldPosition);
  else if (touch.Phase == engine::TouchPhase::Moved && _isTouched)
    MoveTouch(touch, worldPosition);
  else if (touch.Phase != engine::TouchPhase::Held)
    _isTouched = _isDragging = false;
}

void ValueSlider::BeginTouch(const engine::Touch& touch, engine::Vec2 worldPosition) {
  const engine::BoxCollider* box = Host().Get<engine::BoxCollider>();
  _isTouched = box && box->Contains(worldPosition);
  _isDragging = false;
  _touchStartX = touch.Position.x;
}

void ValueSlider::MoveTouch(const engine::Touch& touch, engine::Vec2 worldPosition) {
  const float fingerX = Host().ToLocal(engine::Vec3(worldPosition, 0)).x;
  if (_isDragging) return Drag(fingerX);
  _isDragging = std::abs(touch.Position.x - _touchStartX) > DragThreshold;
  _lastFingerX = fingerX;
  // A drag isn't a click on the button under the finger.
  if (auto* buttons = SpriteButtonListener::Instance(); buttons && _isDragging) buttons->InvalidateTouch();
}

// Moves the knob with the finger. If the finger leaves the bar, the knob waits at the end until the finger
// returns.
void ValueSlider::Drag(float fingerX) {
  const float step = fingerX - std::exchange(_lastFingerX, fingerX);
  if (step == 0 || (step > 0 && fingerX < Left) || (step < 0 && fingerX > Right)) return;
  SetValue(Value() + step / (Right - Left));
  OnChange();
}

}  // namespace game
