#include "map/swipe_manager.h"

#include <algorithm>
#include <utility>

#include "app/loading_screen_displayer.h"
#include "dialogs/dialog_manager.h"
#include "dialogs/sprite_button_listener.h"
#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "map/container_manager.h"
#include "shell/camera_helper.h"
#include "shell/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<SwipeManager> registered{"SwipeManager"};

constexpr float DesignWidth = 10.24f;  // of a phone, where the bars have their own heights
constexpr float FastestMovement = 3;   // of the strip, in a frame
constexpr float FollowFactor = 0.5f;   // of the way to the finger, in a frame
// A release that is faster than this turns over one page.
constexpr float FlickSpeed = 0.2f, FlickFactor = 0.6f;

bool IsCovered() {
  return DialogManager::AreThereActiveDialogs() || LoadingScreenDisplayer::IsLoadingBeingDiplayed();
}

}  // namespace

void SwipeManager::Describe(engine::Fields& fields) {
  fields("DragTreashold", DragTreashold);
  fields("StretchFactor", StretchFactor);
  fields("StretchOffset", StretchOffset);
  fields("OffsetTop", OffsetTop);
  fields("OffsetBottom", OffsetBottom);
  fields("Content", Content);
  fields("Highlight", Highlight);
  fields("CurrentContainerManager", CurrentContainerManager);
}

void SwipeManager::EnableScroll(bool enabled) {
  if (!enabled) Settle();
  _scrollEnabled = enabled;
}

void SwipeManager::OnFrame() {
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (!_scrollEnabled || !camera) return;
  if (IsCovered()) return Settle();
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Vec2 position = camera->ToWorld(touch.Position);
  if (touch.Phase == engine::TouchPhase::Began) TouchStarted(position);
  if (touch.Phase == engine::TouchPhase::Moved) TouchMoved(position);
  if (touch.Phase == engine::TouchPhase::Ended || touch.Phase == engine::TouchPhase::Canceled) Settle();
  if (_isDragging) Scroll();
}

void SwipeManager::TouchStarted(engine::Vec2 position) {
  const float scale = CameraHelper->Width / DesignWidth, edge = CameraHelper->Height / 2;
  _touchStarted = position.y > OffsetBottom * scale - edge && position.y < edge - OffsetTop * scale;
  _dragStart = position.x;
}

void SwipeManager::TouchMoved(engine::Vec2 position) {
  if (!_touchStarted) return;
  _dragPosition = position.x;
  if (!_isDragging && std::abs(_dragPosition - _dragStart) > DragTreashold) BeginDrag();
}

void SwipeManager::BeginDrag() {
  _isDragging = true;
  CurrentContainerManager->KillTweens();
  SpriteButtonListener::Enable(false);
  VerticalScrollController::InvalidateScrolls();
  _prevDragPosition = _dragPosition;
  _finalPosition = Content->Position().x;
  _diffs.fill(0);
}

void SwipeManager::Scroll() {
  const float movement = std::clamp(_dragPosition - _prevDragPosition, -FastestMovement, FastestMovement);
  _prevDragPosition = _dragPosition;
  _diffs = {movement, _diffs[0]};
  _finalPosition += movement * GiveWay(movement);
  const float x = Content->Position().x + (_finalPosition - Content->Position().x) * FollowFactor;
  Content->SetPosition(engine::Vec2(x, 0));
  Highlight->SetPosition(engine::Vec2(-x / CameraHelper->Width * CurrentContainerManager->PlaceWidth(),
                                      Highlight->Position().y));
}

// The part of a movement that the strip takes part in: all of it, until it leads away from the pages.
float SwipeManager::GiveWay(float movement) const {
  const float end = 2 * CameraHelper->Width;
  const float over = movement > 0 ? _finalPosition - end : -end - _finalPosition;
  if (movement == 0 || over <= 0) return 1;
  return std::clamp((StretchOffset - std::min(over, StretchOffset)) * StretchFactor, 0.0f, 1.0f);
}

void SwipeManager::Settle() {
  _touchStarted = false;
  if (!std::exchange(_isDragging, false)) return;
  const float speed = std::clamp((_diffs[0] + _diffs[1]) / 2 * FlickFactor, -2.0f, 2.0f);
  if (std::abs(speed) > FlickSpeed)
    CurrentContainerManager->SlideToNext(speed);
  else
    CurrentContainerManager->SlideToNearest();
  SpriteButtonListener::Enable(true);
}

}  // namespace game
