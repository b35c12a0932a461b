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
  if (_state == FallState::Destroyed) Begin();
  _routes.push_back(target.GetFrozenLocalPosition());
  // Sets the target now, because Cancel may need it before the piece starts to move.
  if (_state == FallState::NotStarted) _currentTarget = _routes.front();
  CurrentItem().OnFallUpdated();
}

void FallAnimation::Begin() {
  _routes.clear();
  _currentSpeed = StartSpeed;
  _state = FallState::NotStarted;
  SetEnabled(true);
  _fall = FallManager::AddOneFall();
  _startFrame = engine::Loop::CurrentFrame();
}

void FallAnimation::OnFrame() {
  if (_startFrame == engine::Loop::CurrentFrame()) return;
  switch (_state) {
    case FallState::NotStarted:
      _state = FallState::StartFalling;
      break;
    case FallState::StartFalling:
      SelectNextTarget();
      _state = FallState::Falling;
      if (FallListener* listener = CurrentItem().FallListener.Get()) listener->StartFall();
      break;
    case FallState::Falling:
      Fall();
      break;
    case FallState::Completed:
    case FallState::Destroyed:
      break;
  }
}

void FallAnimation::SelectNextTarget() {
  _currentTarget = _routes.front();
  _routes.pop_front();
}

void FallAnimation::Fall() {
  const float speedGain = Acceleration * engine::StepSeconds;
  const float drop = engine::StepSeconds * (_currentSpeed + speedGain);
  _currentSpeed = std::min(_currentSpeed + speedGain, MaxCrashSpeed);
  engine::Vec3 position = Host().Position();
  position.y -= drop;
  if (position.y < _currentTarget.y) {
    if (_routes.empty()) return Land();
    SelectNextTarget();
  }
  Host().SetPosition(position);
}

// Ends the fall at the current target, and notifies everything that reacts to the landing.
void FallAnimation::Land() {
  Item& item = CurrentItem();
  Host().SetPosition({_currentTarget.x, _currentTarget.y, Host().Position().z});
  _state = FallState::Completed;
  item.IsFalling = false;
  item.FilledNewly = false;
  if (FallListener* listener = item.FallListener.Get()) listener->EndFall(_currentSpeed);
  item.OnFallEnded();
  if (const Cell* cell = item.CurrentCell()) {
    const Cell* below = cell->JustBelowCell;
    if (below && below->HasItem()) below->CurrentItem()->ReactToUpperFall();
    CanCastShadowComponent::UpdateShadow(*cell);
  }
  CleanMe();
}

void FallAnimation::Cancel() {
  if (_state < FallState::Completed) Land();
}

// Ends the fall without moving the piece.
void FallAnimation::CleanMe() {
  _state = FallState::Destroyed;
  SetEnabled(false);
  _fall.Release();
}

}  // namespace game
