// What follows a finger along one line: lists up and down, the pages of the map from side to side.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/fields.h"

namespace game {

// One drag after the other. Whatever is dragged goes half of the way to its target in each frame; the target
// moves with the finger and gives way less and less past the ends of its range.
class FingerDrag {
 public:
  void Describe(engine::Fields& fields) {
    fields("DragTreashold", DragTreashold);
    fields("StretchFactor", StretchFactor);
    fields("StretchOffset", StretchOffset);
  }

  // How far a touch goes before it is a drag; past the ends, how much the target gives way and how far.
  float DragTreashold = 0.25f;
  float StretchFactor = 0.2f, StretchOffset = 3;
  // The range of the target, and the target.
  float Bottom = 0, Top = 0;
  float Target = 0;

  // A touch began, on what is dragged or somewhere else. The end of the last one may have been missed, while
  // nobody looked.
  void Begin(float finger, bool onIt) {
    End();
    if (onIt) Start(finger);
  }
  void Start(float finger) {
    _touched = true;
    _start = _previous = finger;
  }
  // Whether this movement makes a drag of the touch.
  bool Move(float finger) {
    if (!_touched) return false;
    _finger = finger;
    if (_dragging || std::abs(finger - _start) <= DragTreashold) return false;
    _history.fill(finger);
    return _dragging = true;
  }
  void End() { _touched = _dragging = false; }
  // The finger lets go: what was dragged within its range flies on.
  void Throw() {
    if (!_touched) return;
    const bool within = Target > Bottom && Target < Top;
    _throwForce = within && _dragging ? std::clamp(Speed(4) * 0.98f, -Fastest, Fastest) : 0;
    End();
  }
  void Stop() { _throwForce = 0; }
  // Goes on by so much without a finger, not past the ends.
  void Turn(float distance) {
    if (_touched) return;
    Stop();
    Target = std::clamp(Target + distance, Bottom, std::max(Bottom, Top));
  }
  // So fast that a touch means to stop it, and not what is under the finger.
  bool Flies() const { return std::abs(_throwForce) > 0.05f; }
  bool Touched() const { return _touched; }
  bool Dragging() const { return _dragging; }

  // One frame of a drag: where the thing stands after it.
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
  // One frame without a finger: flies, slows down and springs back into the range.
  float Fly(float place, float speed = 0.5f) {
    _throwForce = std::abs(_throwForce) > 0.0001f ? _throwForce * 0.94f : 0;
    Target += _throwForce;
    const float past = std::clamp(Past(), -StretchOffset, StretchOffset);
    if (past != 0) _throwForce *= 0.7f;
    Target -= past * 0.098f;
    return place + (Target - place) * speed;
  }
  // How far the target lies past an end: below 0 before the range, above 0 behind it.
  float Past() const { return Target <= Bottom ? Target - Bottom : std::max(Target - Top, 0.0f); }
  // How far the finger went in each of the last frames of the drag (4 at most), on average.
  float Speed(int frames) const { return (_history[0] - _history[size_t(frames)]) / float(frames); }

  static constexpr float Fastest = 3;  // units a frame

 private:
  bool _touched = false, _dragging = false;
  float _start = 0, _finger = 0, _previous = 0;
  float _throwForce = 0;            // units a frame
  std::array<float, 5> _history{};  // the finger in the last frames, newest first
};

}  // namespace game
