#include "map/swipe_manager.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "map/container_manager.h"
#include "map/map_page_sizer.h"
#include "shell/camera_helper.h"
#include "ui/dialog_manager.h"
#include "ui/loading_screen_displayer.h"
#include "ui/sprite_button_listener.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

const engine::Register<SwipeManager> registered{"SwipeManager"};

// A swipe slides the strip by one page if the finger's speed × FlickFactor is greater than MinFlickSpeed.
constexpr float MinFlickSpeed = 0.2f, FlickFactor = 0.6f;

bool IsMapCovered() {
  return DialogManager::AreThereActiveDialogs() || LoadingScreenDisplayer::IsLoadingBeingDiplayed();
}

}  // namespace

void SwipeManager::Describe(engine::Fields& fields) {
  _drag.Describe(fields);
  fields("Content", Content);
  fields("Highlight", Highlight);
  fields("CurrentContainerManager", CurrentContainerManager);
}

engine::Hold SwipeManager::BlockSwipes() {
  SnapToPage();
  return _swipeBlockers.Take();
}

void SwipeManager::OnFrame() {
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (_swipeBlockers.IsHeld() || !camera) return;
  if (IsMapCovered() || VerticalScrollController::IsAnyDragged()) return SnapToPage();
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Vec2 position = camera->ToWorld(touch.Position);
  if (touch.Phase == engine::TouchPhase::Began) TouchStarted(position);
  if (touch.Phase == engine::TouchPhase::Moved) TouchMoved(position);
  if (touch.Phase == engine::TouchPhase::Ended || touch.Phase == engine::TouchPhase::Canceled) SnapToPage();
  if (_drag.IsDragging()) FollowFinger();
}

void SwipeManager::TouchStarted(engine::Vec2 position) {
  const MapPageSizer& pages = *Host().Get<MapPageSizer>();
  const float screenTop = CameraHelper->Height / 2;
  const bool isBetweenBars =
      position.y > pages.BottomPanelHeight - screenTop && position.y < screenTop - pages.TopPanelHeight;
  _drag.Begin(position.x, isBetweenBars);
}

void SwipeManager::TouchMoved(engine::Vec2 position) {
  const bool hasDragBegun = _drag.Move(position.x);
  if (!hasDragBegun) return;
  _drag.Start(position.x);  // restarts here, so that the strip doesn't jump by the drag threshold
  _drag.Target = Content->Position().x;
  _drag.Max = 2 * CameraHelper->Width;  // two pages to each side of the map
  _drag.Min = -_drag.Max;
  CurrentContainerManager->KillTweens();
  _clickBlocker = SpriteButtonListener::BlockClicks();
  VerticalScrollController::InvalidateScrolls();
}

void SwipeManager::FollowFinger() {
  const float x = _drag.UpdateDrag(Content->Position().x);
  Content->SetPosition(engine::Vec2(x, 0));
  Highlight->SetPosition(
      engine::Vec2(-x / CameraHelper->Width * CurrentContainerManager->SlotWidth(), Highlight->Position().y));
}

void SwipeManager::SnapToPage() {
  const bool wasDragging = _drag.IsDragging();
  _drag.End();
  _clickBlocker.Release();
  if (!wasDragging) return;
  const float speed = _drag.AverageSpeed(2) * FlickFactor;
  if (std::abs(speed) > MinFlickSpeed)
    CurrentContainerManager->SlideToNext(speed);
  else
    CurrentContainerManager->SlideToNearest();
}

}  // namespace game
