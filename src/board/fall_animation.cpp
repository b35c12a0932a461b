#include "board/fall_animation.h"

#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "items/can_cast_shadow_component.h"
#include "items/item.h"
#include "play/fall_listener.h"

namespace game {

Item& FallAnimation::CurrentItem() const {
  if (!_currentItem) _currentItem = Host().Get<Item>();
  return *_currentItem;
}

void FallAnimation::AppendFallTo(Cell& target) {
  if (!_fall) {
    _routes.clear();
    _maxReached = false;
    _currentSpeed = StartSpeed;
    State = FallState::NotStarted;
  }
  _routes.push_back(target.GetFrozenPosition());
  CurrentItem().OnFallUpdated();
  if (State != FallState::NotStarted || _fall) return;
  SetEnabled(true);
  _fall = FallManager::AddOneFall();
  _currentTarget = _routes.front();
  _begun = engine::Loop::Instance()->FrameNumber();
}

void FallAnimation::OnFrame() {
  if (_begun == engine::Loop::Instance()->FrameNumber()) return;
  switch (State) {
    case FallState::NotStarted:
      if (!_routes.empty()) State = FallState::StartFalling;
      break;
    case FallState::StartFalling:
      NextTarget();
      State = FallState::Falling;
      if (FallListener* listener = CurrentItem().FallListener.Get()) listener->StartFall();
      break;
    case FallState::Falling:
      Fall();
      break;
    case FallState::Completed:
      Land();
      break;
    case FallState::Destroyed:
      break;
  }
}

void FallAnimation::NextTarget() {
  _currentTarget = _routes.front();
  _routes.pop_front();
}

void FallAnimation::Fall() {
  const float acceleration = Acceleration * engine::StepSeconds;
  const float drop = engine::StepSeconds * (_currentSpeed + acceleration);
  if (!_maxReached) _currentSpeed = std::min(_currentSpeed + acceleration, MaxCrashSpeed);
  _maxReached = _currentSpeed >= MaxCrashSpeed;
  engine::Vec3 place = Host().WorldPosition();
  place.y -= drop;
  if (place.y < _currentTarget.y) {
    if (_routes.empty()) return Land();
    NextTarget();
  }
  Host().SetWorldPosition(place);
}

void FallAnimation::Land() {
  Item& item = CurrentItem();
  Host().SetWorldPosition({_currentTarget.x, _currentTarget.y, Host().WorldPosition().z});
  State = FallState::Completed;
  item.IsFalling = false;
  item.FilledNewly = false;
  if (FallListener* listener = item.FallListener.Get()) listener->EndFall(_currentSpeed);
  item.OnFallEnded();
  if (const Cell* cell = item.CurrentCell()) {
    const Cell* below = cell->JustBelowCell;
    if (below && below->HasItem()) below->CurrentItem()->ReactToUpperFall();
    CanCastShadowComponent::UpdateShadow(*cell);
  }
  _currentSpeed = 0;
  State = FallState::Destroyed;
  CleanMe();
}

void FallAnimation::Cancel() {
  if (Running() && State != FallState::Destroyed) Land();
}

void FallAnimation::CleanMe() {
  SetEnabled(false);
  _fall.Release();
}

}  // namespace game
