// Makes something follow a finger along one axis: lists vertically, the pages of the map horizontally.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/fields.h"

namespace game {

// Handles one drag at a time. In each frame, the dragged object moves half of the way to its target. The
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
  // Position towards which the dragged object moves, and its range.
  float Bottom = 0, Top = 0;
  float Target = 0;

  // Called when a touch begins. `onIt`: whether the touch is on the draggable object. Ends the previous drag
  // first, because the end of its touch may have been missed.
  void Begin(float finger, bool onIt) {
    End();
    if (onIt) Start(finger);
  }
  void Start(float finger) {
    _touched = true;
    _start = _previous = finger;
  }
  // Called when the finger moves. Returns true if this turns the touch into a drag.
  bool Move(float finger) {
    if (!_touched) return false;
    _finger = finger;
    if (_dragging || std::abs(finger - _start) <= DragTreashold) return false;
    _history.fill(finger);
    return _dragging = true;
  }
  void End() { _touched = _dragging = false; }
  // Called when the finger is lifted. An object that was dragged within its range keeps flying.
  void Throw() {
    if (!_touched) return;
    const bool within = Target > Bottom && Target < Top;
    _throwForce = within && _dragging ? std::clamp(Speed(4) * 0.98f, -Fastest, Fastest) : 0;
    End();
  }
  void Stop() { _throwForce = 0; }
  // Moves the target by `distance`, but not beyond its range. For the mouse wheel; does nothing during a
  // touch.
  void Turn(float distance) {
    if (_touched) return;
    Stop();
    Target = std::clamp(Target + distance, Bottom, std::max(Bottom, Top));
  }
  // Whether the object moves so fast that a touch is meant to stop it, not to press the button under the
  // finger.
  bool Flies() const { return std::abs(_throwForce) > 0.05f; }
  bool Touched() const { return _touched; }
  bool Dragging() const { return _dragging; }

  // Advances a drag by one frame. `place`: current position of the object. Returns its new position.
  float Follow(float place) {
    const float movement = std::clamp(_finger - _previous, -Fastest, Fastest);
    _previous = _finger;
    std::shift_right(_history.begin(), _history.end(), 1);
    _history.front() = _finger;
    const float past = Past();
    const float stretch = past * movement > 0 ? std::min(std::abs(past), StretchOffset) : 0;
    Target +=
        movement * (stretch > 0 ? std::clamp((StretchOffset - stretch) * StretchFactor, 0.0f, 1.0f) : 1);
    return place + (Target - place) * 0.5f;
  }
  // Advances the object by one frame while no finger drags it: it flies on, slows down and springs back into
  // its range. `speed`: how much of the distance to its target it covers, from 0 to 1. Returns its new
  // position.
  float Fly(float place, float speed = 0.5f) {
    _throwForce = std::abs(_throwForce) > 0.0001f ? _throwForce * 0.94f : 0;
    Target += _throwForce;
    const float past = std::clamp(Past(), -StretchOffset, StretchOffset);
    if (past != 0) _throwForce *= 0.7f;
    Target -= past * 0.098f;
    return place + (Target - place) * speed;
  }
  // Returns how far the target is outside its range: negative below Bottom, positive above Top.
  float Past() const { return Target <= Bottom ? Target - Bottom : std::max(Target - Top, 0.0f); }
  // Returns the average movement of the finger per frame, over the last `frames` frames of the drag (at most
  // 4).
  float Speed(int frames) const { return (_history[0] - _history[size_t(frames)]) / float(frames); }

  static constexpr float Fastest = 3;  // units per frame

 private:
  bool _touched = false, _dragging = false;
  float _start = 0, _finger = 0, _previous = 0;
  float _throwForce = 0;            // units per frame
  std::array<float, 5> _history{};  // finger positions in the last frames, newest first
};

}  // namespace game
