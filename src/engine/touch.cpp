#include "engine/touch.h"

#include <algorithm>
#include <utility>

#include "engine/camera.h"
#include "engine/per_run.h"

namespace engine {
namespace {

bool IsDown(TouchPhase phase) {
  return phase == TouchPhase::Began || phase == TouchPhase::Moved || phase == TouchPhase::Held;
}

PerRun<Input> instance;

// `ClaimNextTaps` claims taps within this distance of the current touch, as a fraction of the window's
// shorter side.
constexpr float NextTapDistance = 1.0f / 8;

// If the finger moves less than this fraction of the window's shorter side while it is lifted, the touch ends
// without a frame for that movement. Otherwise, many taps would take effect one frame later.
constexpr float MaxLiftMovement = 1.0f / 100;

// Whether the distance between two positions is less than this fraction of the window's shorter side.
bool AreWithin(float fraction, Vec2 a, Vec2 b) {
  const PixelSize window = Camera::WindowSize();
  return glm::distance(a, b) < fraction * float(std::min(window.Width, window.Height));
}

}  // namespace

Input& Input::Instance() { return *instance; }

void Input::ReportTouch(int64_t finger, TouchPhase phase, Vec2 position) {
  if (phase == TouchPhase::Began) {
    if (_down) return;
    _down = true;
    _finger = finger;
    ++_touchCount;
  } else if (!_down || finger != _finger) {
    return;
  }
  if (phase == TouchPhase::Ended || phase == TouchPhase::Canceled) _down = false;
  // Several pending movements are merged into the latest one, so that a drag never lags behind the finger.
  if (phase == TouchPhase::Moved && !_pending.empty() && _pending.back().Phase == phase)
    _pending.back().Position = position;
  else
    _pending.push_back({phase, position, _touchCount});
}

void Input::BeginFrame() {
  _back = _pendingBacks > 0;
  if (_back) --_pendingBacks;
  _wheel = std::exchange(_nextWheel, {});
  AdvanceTouch();
  if (_claimedFramesLeft > 0) --_claimedFramesLeft;
  if (_current.Phase != TouchPhase::Began) return;
  // A new touch is free for all objects, unless it quickly follows a tap that has closed a dialog, for
  // example. It then belongs to the owner of that tap (see ClaimNextTaps).
  _isClaimed = _claimedFramesLeft > 0 && AreWithin(NextTapDistance, _current.Position, _claimedPosition);
}

void Input::AdvanceTouch() {
  if (_pending.empty()) {
    _current.Phase = IsDown(_current.Phase) ? TouchPhase::Held : TouchPhase::None;
    return;
  }
  const bool endsAfterMovement =
      _pending.size() > 1 && _pending[0].Phase == TouchPhase::Moved && _pending[1].Phase == TouchPhase::Ended;
  // Skips the movement if it is small, so that the touch ends in this frame.
  if (endsAfterMovement && AreWithin(MaxLiftMovement, _pending[1].Position, _current.Position))
    _pending.erase(_pending.begin());
  _current = _pending.front();
  _pending.erase(_pending.begin());
}

bool Input::ClaimTouch(const Object& owner) {
  if (!IsFreeFor(&owner)) return false;
  _isClaimed = true;
  _owner = owner;
  return true;
}

void Input::ClaimNextTaps(int frames) {
  _claimedFramesLeft = frames;
  _claimedPosition = _current.Position;
}

void Input::Cancel() {
  _pending.clear();
  _pendingBacks = 0;
  _wheel = _nextWheel = {};
  _down = false;
  if (IsDown(_current.Phase)) _pending.push_back({TouchPhase::Canceled, _current.Position, _current.Number});
}

}  // namespace engine
