#include "shell/vertical_scroll_controller.h"

#include <algorithm>
#include <cmath>

#include "dialogs/sprite_button_listener.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/template.h"
#include "engine/touch.h"
#include "map/swipe_manager.h"
#include "shell/camera_helper.h"

namespace game {
namespace {

const engine::Register<VerticalScrollController> registered{"VerticalScrollController"};

constexpr float fastest = 3;  // units a frame

std::vector<VerticalScrollController*> lists;  // all that exist

}  // namespace

void VerticalScrollController::Describe(engine::Fields& fields) {
  fields("DragTreashold", DragTreashold);
  fields("StretchFactor", StretchFactor);
  fields("StretchOffset", StretchOffset);
  fields("ScrollArea", ScrollArea);
  fields("TouchArea", TouchArea);
  fields("Content", Content);
  fields("CurrentSwipeManager", CurrentSwipeManager);
}

void VerticalScrollController::OnCreated() { lists.push_back(this); }
void VerticalScrollController::OnDestroyed() { std::erase(lists, this); }

void VerticalScrollController::LockAllScrolls() {
  for (VerticalScrollController* list : lists) list->Lock();
}

void VerticalScrollController::UnlockAllScrolls() {
  for (VerticalScrollController* list : lists) list->Unlock();
}

void VerticalScrollController::InvalidateScrolls() {
  for (VerticalScrollController* list : lists) list->Invalidate();
}

void VerticalScrollController::Invalidate() {
  if (_isDragging && CurrentSwipeManager) CurrentSwipeManager->EnableScroll(true);
  _touchStarted = _isDragging = false;
}

// ---- Range

float VerticalScrollController::AreaHeight() const { return ScrollArea->Size.y; }

void VerticalScrollController::SetBounds(float height) {
  const float area = AreaHeight();
  _contentHeight = std::max(height, area);
  _bottom = _scrollOffsetTop + area / 2;
  _top = _contentHeight - area / 2 + _scrollOffsetBottom;
  _throwForce = 0;
}

void VerticalScrollController::SetOffsets(float offsetBottom, float offsetTop) {
  _scrollOffsetBottom = offsetBottom;
  _scrollOffsetTop = offsetTop;
}

void VerticalScrollController::SetOffsetsAndUpdate(float offsetBottom, float offsetTop) {
  SetOffsets(offsetBottom, offsetTop);
  SetContentSize(_contentHeight, false);
}

void VerticalScrollController::SetContentSize(float height, bool shouldUpdateScrollLock) {
  SetBounds(height);
  if (shouldUpdateScrollLock) _scrollLock = height <= AreaHeight();
  ScrollToTop();
}

void VerticalScrollController::SetContentSizeAnimated(float height, bool shouldUpdatePos) {
  SetBounds(height);
  if (shouldUpdatePos) {
    _scrollSpeed = 0.1f;
    _target = std::abs(ContentY() - _bottom) <= 1 ? _bottom : _top;
  } else {
    _scrollSpeed = 0;
    SetLocalPos(ContentY());
  }
}

void VerticalScrollController::SetScrollAreaHeight(float height) {
  ScrollArea->Size.y = height;
  SetContentSize(height, false);
}

void VerticalScrollController::ScrollToTop() { JumpTo(_bottom); }

void VerticalScrollController::ScrollToBottom() { JumpTo(_top); }

void VerticalScrollController::SetLocalPos(float y) {
  JumpTo(std::clamp(y, _bottom, std::max(_bottom, _top)));
}

// A locked list makes no steps, so whoever follows the movement hears of it here.
void VerticalScrollController::JumpTo(float y) {
  _throwForce = 0;
  MoveContent(_target = y);
  AfterUpdate();
}

float VerticalScrollController::GetScrollPosition(float offset) const {
  return ContentY() - _bottom - offset;
}

int VerticalScrollController::GetScrollTopIndex(float entryHeight, float offset) const {
  return int(GetScrollPosition(offset) / entryHeight);
}

void VerticalScrollController::MoveContent(float y) {
  const engine::Vec3 place = Content->Position();
  Content->SetPosition(engine::Vec3(place.x, y, place.z));
}

// ---- Touch

engine::Vec2 VerticalScrollController::ToParent(engine::Vec2 world) const {
  return Content->Parent()->ToLocal(engine::Vec3(world, 0));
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

void VerticalScrollController::TouchStarted(engine::Vec2 world) {
  _scrollSpeed = 0.5f;
  _throwForce = 0;  // also when the touch is somewhere else
  const engine::Box& area = TouchArea ? *TouchArea : *ScrollArea;
  if (!area.Covers(world)) return;
  _touchStarted = true;
  _dragStart = _prevDragPosition = ToParent(world).y;
}

void VerticalScrollController::TouchMoved(engine::Vec2 world) {
  if (!_touchStarted) return;
  const float y = ToParent(world).y;
  if (!_isDragging && std::abs(y - _dragStart) > DragTreashold) {
    if (CurrentSwipeManager) CurrentSwipeManager->EnableScroll(false);
    if (SpriteButtonListener* buttons = SpriteButtonListener::Instance()) buttons->InvalidateTouch();
    _isDragging = true;
    _history.fill(y);
  }
  if (_isDragging) _dragPosition = y;
}

void VerticalScrollController::TouchEnded() {
  if (!_touchStarted) return;
  const bool past = _target <= _bottom || _target >= _top;
  if (past) {
    _throwForce = 0;
  } else if (_isDragging) {
    _throwForce = std::clamp((_history.front() - _history.back()) / 4 * 0.98f, -fastest, fastest);
  }
  Invalidate();
}

// ---- Movement

void VerticalScrollController::OnFrame() {
  if (_scrollLock || !Content || !ScrollArea) return;
  HandleTouch();
  if (_isDragging)
    Drag();
  else if (!_touchStarted)
    FlyAndSpringBack();
  AfterUpdate();
}

float VerticalScrollController::Past(float y) const {
  return y <= _bottom ? y - _bottom : std::max(y - _top, 0.0f);
}

void VerticalScrollController::Drag() {
  const float delta = std::clamp(_dragPosition - _prevDragPosition, -fastest, fastest);
  _prevDragPosition = _dragPosition;
  std::shift_right(_history.begin(), _history.end(), 1);
  _history.front() = _dragPosition;
  const float past = Past(_target);
  const float stretch = past * delta > 0 ? std::min(std::abs(past), StretchOffset) : 0;
  const float give = stretch > 0 ? std::clamp((StretchOffset - stretch) * StretchFactor, 0.0f, 1.0f) : 1;
  _target += delta * give;
  MoveContent(ContentY() + (_target - ContentY()) * 0.5f);
}

void VerticalScrollController::FlyAndSpringBack() {
  _throwForce = std::abs(_throwForce) > 0.0001f ? _throwForce * 0.94f : 0;
  _target += _throwForce;
  const float past = std::clamp(Past(_target), -StretchOffset, StretchOffset);
  if (past != 0) _throwForce *= 0.7f;
  _target -= past * 0.098f;
  MoveContent(ContentY() + (_target - ContentY()) * _scrollSpeed);
}

void VerticalScrollController::AfterUpdate() {
  if (OnScroll) OnScroll();
}

// ---- Rows that always exist

void VerticalScrollController::AddItem(engine::Node& row, engine::Vec3 localPosition, float scale) {
  row.SetParent(Content.Get());
  row.SetScale(scale);
  row.SetPosition(localPosition);
  _contents.emplace_back(row);
}

engine::Node& VerticalScrollController::AddItemFromTemplate(engine::Vec3 localPosition,
                                                            const engine::Template& row, float scale) {
  engine::Node& made = row.Copy(Content.Get());
  AddItem(made, localPosition, scale);
  return made;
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
