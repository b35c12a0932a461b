#include "ui/vertical_scroll_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/template.h"
#include "engine/touch.h"
#include "shell/camera_helper.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

const engine::Register<VerticalScrollController> registered{"VerticalScrollController"};

std::vector<VerticalScrollController*> allLists;

constexpr float UnitsPerNotch = 1.5f;  // scroll distance per notch of the mouse wheel
// Speeds at which the content follows its target: while the list glides, and after the mouse wheel was
// turned.
constexpr float GlideSpeed = 0.1f, WheelSpeed = 0.3f;

}  // namespace

void VerticalScrollController::Describe(engine::Fields& fields) {
  _drag.Describe(fields);
  fields("ScrollArea", ScrollArea);
  fields("TouchArea", TouchArea);
  fields("Content", Content);
}

void VerticalScrollController::OnCreated() { allLists.push_back(this); }
void VerticalScrollController::OnDisabled() { Invalidate(); }
void VerticalScrollController::OnDestroyed() { std::erase(allLists, this); }

void VerticalScrollController::LockAllScrolls() {
  for (VerticalScrollController* list : allLists) list->Lock();
}

void VerticalScrollController::UnlockAllScrolls() {
  for (VerticalScrollController* list : allLists) list->Unlock();
}

void VerticalScrollController::InvalidateScrolls() {
  for (VerticalScrollController* list : allLists) list->Invalidate();
}

void VerticalScrollController::Invalidate() { _drag.End(); }

bool VerticalScrollController::IsAnyDragged() {
  return std::ranges::any_of(allLists,
                             [](const VerticalScrollController* list) { return list->_drag.IsDragging(); });
}

// --- Range ---

float VerticalScrollController::AreaHeight() const { return ScrollArea->Size.y; }

void VerticalScrollController::SetScrollRange(float height) {
  const float area = AreaHeight();
  _contentHeight = height;
  _drag.Min = _scrollOffsetTop + area / 2;
  _drag.Max = std::max(height, area) - area / 2 + _scrollOffsetBottom;
}

void VerticalScrollController::SetOffsets(float offsetBottom, float offsetTop) {
  _scrollOffsetBottom = offsetBottom;
  _scrollOffsetTop = offsetTop;
}

void VerticalScrollController::SetContentSize(float height, bool shouldUpdateScrollLock) {
  SetScrollRange(height);
  if (shouldUpdateScrollLock) _isShort = height <= AreaHeight();
  ScrollToTop();
}

void VerticalScrollController::SetContentSizeAnimated(float height, bool shouldGlide) {
  SetScrollRange(height);
  if (shouldGlide) {
    const bool isAtStart = std::abs(ContentY() - _drag.Min) <= 1;
    _followSpeed = GlideSpeed;
    _drag.Stop();
    _drag.Target = isAtStart ? _drag.Min : _drag.Max;
  } else if (ContentY() < _drag.Min || ContentY() > _drag.Max) {
    SetLocalPos(ContentY());
  }
}

void VerticalScrollController::AddHeightAbove(float height) {
  _contentHeight += height;
  _drag.Max += height;
  _drag.Target += height;
  SetContentY(ContentY() + height);
}

void VerticalScrollController::FitToArea() {
  const float distanceFromStart = ContentY() - _drag.Min;
  const bool wasAtEnd = _drag.Max > _drag.Min && _drag.Target >= _drag.Max;
  SetScrollRange(_contentHeight);  // also adapts `_drag.Min`
  if (wasAtEnd)
    ScrollToBottom();
  else
    SetLocalPos(_drag.Min + distanceFromStart);
}

void VerticalScrollController::ScrollToTop() { JumpTo(_drag.Min); }

void VerticalScrollController::ScrollToBottom() { JumpTo(_drag.Max); }

void VerticalScrollController::ScrollToBottomAnimated() {
  if (_drag.IsDragging()) return;
  _followSpeed = GlideSpeed;
  _drag.Stop();
  _drag.Target = _drag.Max;
}

void VerticalScrollController::SetLocalPos(float y) {
  JumpTo(std::clamp(y, _drag.Min, std::max(_drag.Min, _drag.Max)));
}

// Moves the content to `y` without an animation. Calls AfterUpdate itself, because OnFrame doesn't do this
// for a locked list.
void VerticalScrollController::JumpTo(float y) {
  _drag.Stop();
  _drag.Target = y;
  SetContentY(y);
  AfterUpdate();
}

float VerticalScrollController::GetScrollPosition(float offset) const {
  return ContentY() - _drag.Min - offset;
}

int VerticalScrollController::GetScrollTopIndex(float entryHeight, float offset) const {
  return int(GetScrollPosition(offset) / entryHeight);
}

void VerticalScrollController::SetContentY(float y) {
  const engine::Vec3 position = Content->Position();
  Content->SetPosition(engine::Vec3(position.x, y, position.z));
}

// --- Touch ---

engine::Vec2 VerticalScrollController::ToParent(engine::Vec2 world) const {
  return Content->Parent()->ToLocal(engine::Vec3(world, 0));
}

bool VerticalScrollController::Contains(engine::Vec2 world) const {
  const engine::BoxCollider& area = TouchArea ? *TouchArea : *ScrollArea;
  return area.Contains(world);
}

void VerticalScrollController::HandleTouch() {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (!camera) return;
  switch (touch.Phase) {
    case engine::TouchPhase::Began:
      return TouchStarted(camera->ToWorld(touch.Position));
    case engine::TouchPhase::Moved:
      return TouchMoved(camera->ToWorld(touch.Position));
    case engine::TouchPhase::Ended:
    case engine::TouchPhase::Canceled:
      return TouchEnded();
    default:
      return;
  }
}

// Whether the player is pressing a button in this list. This can happen outside the touch area.
bool VerticalScrollController::IsRowPressed() const {
  const SpriteButtonListener* buttons = SpriteButtonListener::Instance();
  const BaseButton* button = buttons ? buttons->PressedButton() : nullptr;
  return button && button->Host().GetInParents<VerticalScrollController>() == this;
}

void VerticalScrollController::TouchStarted(engine::Vec2 world) {
  _followSpeed = FingerDrag::FollowSpeed;
  _stoppedByTouch = _drag.IsMovingFast(ContentY());
  _drag.Stop();  // even if the touch is outside the list
  _drag.Begin(ToParent(world).y, Contains(world));
}

void VerticalScrollController::TouchMoved(engine::Vec2 world) {
  const bool hasDragBegun = _drag.Move(ToParent(world).y);
  if (hasDragBegun) CancelButtonTouch();
}

void VerticalScrollController::CancelButtonTouch() {
  if (SpriteButtonListener* buttons = SpriteButtonListener::Instance()) buttons->InvalidateTouch();
}

void VerticalScrollController::TouchEnded() {
  if (_stoppedByTouch && IsRowPressed()) CancelButtonTouch();
  _drag.Throw();
}

void VerticalScrollController::HandleWheel() {
  const engine::Wheel& wheel = engine::Input::Instance().CurrentWheel();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (wheel.Notches == 0 || !camera || !Contains(camera->ToWorld(wheel.Position))) return;
  _followSpeed = WheelSpeed;
  _drag.ScrollBy(-wheel.Notches * UnitsPerNotch);
}

// --- Movement ---

void VerticalScrollController::OnFrame() {
  if (IsLocked()) return Invalidate();
  if (!Content || !ScrollArea) return;
  HandleTouch();
  HandleWheel();
  if (_drag.IsDragging())
    SetContentY(_drag.UpdateDrag(ContentY()));
  else if (!_drag.IsTouched())
    SetContentY(_drag.UpdateInertia(ContentY(), _followSpeed));
  AfterUpdate();
}

void VerticalScrollController::AfterUpdate() {
  if (OnScroll) OnScroll();
}

// --- Permanent rows ---

void VerticalScrollController::AddItem(engine::Node& row, engine::Vec3 localPosition, float scale) {
  row.SetParent(Content.Get());
  row.SetScale(scale);
  row.SetPosition(localPosition);
  _contents.emplace_back(row);
}

engine::Node& VerticalScrollController::AddItemFromTemplate(engine::Vec3 localPosition,
                                                            const engine::Template& row, float scale) {
  engine::Node& node = row.Instantiate(Content.Get());
  AddItem(node, localPosition, scale);
  return node;
}

void VerticalScrollController::RemoveItem(engine::Node& row, bool destroy) {
  std::erase(_contents, &row);
  if (destroy) row.Destroy();
}

void VerticalScrollController::RemoveAllItems() {
  for (const auto& row : std::exchange(_contents, {}))
    if (row) row->Destroy();
}

}  // namespace game
