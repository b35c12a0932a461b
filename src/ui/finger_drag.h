// Makes lists and the pages of the map follow a finger along one axis.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/fields.h"

namespace game {

// Moves an object with the finger. In each frame, the object covers half of the distance to its target. The
// target moves with the finger, but beyond the ends of its range it moves less and less.
class FingerDrag {
 public:
  void Describe(engine::Fields& fields) {
    fields("DragTreashold", DragTreashold);
    fields("StretchFactor", StretchFactor);
    fields("StretchOffset", StretchOffset);
  }

  // DragTreashold: distance after which a touch becomes a drag. StretchFactor and StretchOffset: how easily
  // and how far the target can be dragged beyond its range.
  float DragTreashold = 0.25f;
  float StretchFactor = 0.2f, StretchOffset = 3;
  // `Target`: position towards which the dragged object moves. `Min` and `Max`: range of `Target`.
  float Min = 0, Max = 0;
  float Target = 0;

  // Called when a touch begins. `isInside`: whether the touch is on the draggable object. Ends the previous
  // drag first, in case the end of its touch was missed.
  void Begin(float finger, bool isInside) {
    End();
    if (isInside) Start(finger);
  }
  void Start(float finger) {
    _isTouched = true;
    _start = _previous = finger;
  }
  // Called when the finger moves. Returns true if this turns the touch into a drag.
  bool Move(float finger) {
    if (!_isTouched) return false;
    _fingerPosition = finger;
    if (_isDragging || std::abs(finger - _start) <= DragTreashold) return false;
    _history.fill(finger);
    _isDragging = true;
    return true;
  }
  void End() { _isTouched = _isDragging = false; }
  // Called when the finger is lifted. A dragged object keeps moving, unless it has reached the end of its
  // range.
  void Throw() {
    if (!_isTouched) return;
    const bool isInRange = Target > Min && Target < Max;
    _throwSpeed = 0;
    if (isInRange && _isDragging) _throwSpeed = std::clamp(AverageSpeed(4) * 0.98f, -MaxSpeed, MaxSpeed);
    End();
  }
  void Stop() { _throwSpeed = 0; }
  // Moves the target by `distance`, but not beyond its range. For the mouse wheel; does nothing during a
  // touch.
  void ScrollBy(float distance) {
    if (_isTouched) return;
    Stop();
    Target = std::clamp(Target + distance, Min, std::max(Min, Max));
  }
  // Whether the object glides or springs back so fast that a touch is meant to stop it, not to press the
  // button under the finger. `position`: current position of the object.
  bool IsMovingFast(float position) const {
    return std::abs(_throwSpeed) > 0.05f || std::abs(Overscroll()) > 0.5f ||
           std::abs(Target - position) > 0.25f;
  }
  bool IsTouched() const { return _isTouched; }
  bool IsDragging() const { return _isDragging; }

  // Advances a drag by one frame. `position`: current position of the object. Returns its new position.
  float UpdateDrag(float position) {
    const float movement = std::clamp(_fingerPosition - _previous, -MaxSpeed, MaxSpeed);
    _previous = _fingerPosition;
    std::shift_right(_history.begin(), _history.end(), 1);
    _history.front() = _fingerPosition;
    Target += movement * DragFactor(movement);
    return position + (Target - position) * FollowSpeed;
  }
  // Advances the object by one frame while it isn't being dragged. It keeps moving, slows down and springs
  // back into its range. Returns its new position. `followSpeed`: fraction of the distance to the target that
  // the object covers.
  float UpdateInertia(float position, float followSpeed = FollowSpeed) {
    // Fractions of the speed that remain after a frame, and of the overscroll that the object springs back.
    constexpr float remainingSpeed = 0.94f, remainingSpeedBeyondRange = 0.7f, springBack = 0.098f;
    _throwSpeed = std::abs(_throwSpeed) > 0.0001f ? _throwSpeed * remainingSpeed : 0;
    Target += _throwSpeed;
    const float overscroll = std::clamp(Overscroll(), -StretchOffset, StretchOffset);
    if (overscroll != 0) _throwSpeed *= remainingSpeedBeyondRange;
    Target -= overscroll * springBack;
    return position + (Target - position) * followSpeed;
  }
  // Returns how far the target is outside its range: negative below `Min`, positive above `Max`.
  float Overscroll() const { return Target <= Min ? Target - Min : std::max(Target - Max, 0.0f); }
  // Returns the average movement of the finger per frame, over the last `frames` frames of the drag (at most
  // 4).
  float AverageSpeed(int frames) const { return (_history[0] - _history[size_t(frames)]) / float(frames); }

  static constexpr float MaxSpeed = 3;        // units per frame
  static constexpr float FollowSpeed = 0.5f;  // fraction of the distance to the target, covered in each frame

 private:
  // Returns the fraction of the finger's movement by which the target moves: 1 within its range, and less and
  // less the farther it is dragged away from it.
  float DragFactor(float movement) const {
    const float overscroll = Overscroll();
    const bool isMovingAway = overscroll * movement > 0;
    if (!isMovingAway) return 1;
    const float stretch = std::min(std::abs(overscroll), StretchOffset);
    return std::clamp((StretchOffset - stretch) * StretchFactor, 0.0f, 1.0f);
  }

  bool _isTouched = false, _isDragging = false;
  float _start = 0, _fingerPosition = 0, _previous = 0;
  float _throwSpeed = 0;            // of the object after the finger has been lifted, in units per frame
  std::array<float, 5> _history{};  // finger positions in the last frames, newest first
};

}  // namespace game
