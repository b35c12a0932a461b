#include "devtools/horizontal_scroll_controller.h"

#include <algorithm>
#include <cmath>

#include "dialogs/sprite_button_listener.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/touch.h"
#include "shell/camera_helper.h"

namespace game {
namespace {
const engine::Register<HorizontalScrollController> registered{"HorizontalScrollController"};
}

void HorizontalScrollController::Describe(engine::Fields& fields) {
  _drag.Describe(fields);
  fields("ScrollArea", ScrollArea);
  fields("Content", Content);
}

void HorizontalScrollController::SetContentSize(float width) {
  _throwForce = 0;
  _drag.Top = 0;
  _drag.Bottom = std::min(0.0f, ScrollArea->Size.x - width);
  MoveContent(_drag.Target = _drag.Top);
}

void HorizontalScrollController::MoveContent(float x) {
  Content->SetPosition(engine::Vec2(x, Content->Position().y));
}

void HorizontalScrollController::OnFrame() {
  HandleTouch();
  const float x = Content->Position().x;
  if (_drag.Dragging()) return MoveContent(_drag.Follow(x));
  if (_drag.Touched()) return;
  _throwForce = std::abs(_throwForce) > 0.0001f ? _throwForce * 0.94f : 0;
  _drag.Target += _throwForce;
  const float past = std::clamp(_drag.Past(), -_drag.StretchOffset, _drag.StretchOffset);
  if (past != 0) _throwForce *= 0.7f;
  _drag.Target -= past * 0.098f;
  MoveContent(x + (_drag.Target - x) * 0.5f);
}

void HorizontalScrollController::HandleTouch() {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (!camera || touch.Phase == engine::TouchPhase::None) return;
  const engine::Vec2 world = camera->ToWorld(touch.Position);
  const float finger = Host().ToLocal(engine::Vec3(world, 0)).x;
  if (touch.Phase == engine::TouchPhase::Began) {
    _throwForce = 0;
    if (ScrollArea->Covers(world)) _drag.Start(finger);
  } else if (touch.Phase == engine::TouchPhase::Moved) {
    if (!_drag.Move(finger)) return;
    if (auto* buttons = SpriteButtonListener::Instance()) buttons->InvalidateTouch();
  } else if (touch.Phase != engine::TouchPhase::Held) {
    if (_drag.Dragging() && _drag.Past() == 0)
      _throwForce = std::clamp(_drag.Speed(4) * 0.98f, -FingerDrag::Fastest, FingerDrag::Fastest);
    _drag.End();
  }
}

}  // namespace game
