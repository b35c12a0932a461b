#include "ui/scroll_controller.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "engine/touch.h"
#include "shell/camera_helper.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {
const engine::Register<ScrollController> registered{"ScrollController"};
}

void ScrollController::Describe(engine::Fields& fields) {
  _drag.Describe(fields);
  fields("ScrollArea", ScrollArea);
  fields("Content", Content);
}

void ScrollController::SetContentSize(float size, float firstOffset) {
  const float area = ScrollArea->Size.x;
  _scrollLock = size <= area;
  _drag.Max = firstOffset - std::min(size, area) / 2;
  _drag.Min = _drag.Max - std::max(0.0f, size - area);
  SetPos(0);
}

void ScrollController::SetPos(float x) {
  MoveContent(_drag.Target = std::clamp(_drag.Max - x, _drag.Min, _drag.Max));
}

void ScrollController::MoveContent(float x) { Content->SetPosition(engine::Vec2(x, Content->Position().y)); }

void ScrollController::OnFrame() {
  if (_scrollLock) return;
  HandleTouch();
  const float x = Content->Position().x;
  if (_drag.IsDragging())
    MoveContent(_drag.UpdateDrag(x));
  else if (!_drag.IsTouched())
    MoveContent(_drag.UpdateInertia(x));
}

void ScrollController::HandleTouch() {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (!camera) return;
  const engine::Vec2 world = camera->ToWorld(touch.Position);
  const float x = Content->Parent()->ToLocal(engine::Vec3(world, 0)).x;
  switch (touch.Phase) {
    case engine::TouchPhase::Began:
      return _drag.Begin(x, ScrollArea->Contains(world));
    case engine::TouchPhase::Moved: {
      const bool isDragStarting = _drag.Move(x);
      SpriteButtonListener* buttons = SpriteButtonListener::Instance();
      if (isDragStarting && buttons) buttons->InvalidateTouch();  // no longer a tap on a button
      return;
    }
    case engine::TouchPhase::Ended:
    case engine::TouchPhase::Canceled:
      return _drag.Throw();
    default:
      return;
  }
}

}  // namespace game
