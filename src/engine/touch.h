// The first finger, or the mouse: one touch at a time.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/math.h"
#include "engine/object.h"

namespace engine {

enum class TouchPhase : uint8_t { None, Began, Moved, Held, Ended, Canceled };

struct Touch {
  TouchPhase Phase = TouchPhase::None;
  Vec2 Position{0, 0};  // in pixels of the window, from the lower left
  uint32_t Number = 0;  // 1 for the first touch, and so on; the last one's when nothing touches
};

// The mouse's wheel, or two fingers on a touchpad.
struct Wheel {
  float Notches = 0;    // turned in this frame, above 0 away from the hand
  Vec2 Position{0, 0};  // where the mouse is, as of a touch
};

// Gives out what the system reports, one phase a frame, so that a quick tap still begins and ends in frames
// of its own. Further fingers are ignored while the first one is down.
class Input {
 public:
  // The touch as it is in this frame; Phase None when nothing touches.
  const Touch& Current() const { return _current; }
  const Wheel& Turned() const { return _wheel; }
  // Whether the back key went down in this frame.
  bool BackPressed() const { return _back; }

  // --- Whose touch it is ---

  // A touch belongs to what it began on, also when that goes before the finger does. Whoever answers takes it
  // in the frame in which it begins; false when it is somebody else's. What nobody takes is for whatever lies
  // behind everything.
  bool Take(const Object& owner);
  // Whether nobody but `owner` has taken it; none: nobody at all.
  bool IsFor(const Object* owner) const { return !_taken || (owner && _owner == owner); }
  // It has done something. Taps on the same place that follow before anybody can have seen that belong to the
  // same owner, whatever lies there by then.
  void Spend();

  // Called by the window, or by a test, at any time between frames.
  void Report(int64_t finger, TouchPhase phase, Vec2 position);
  void ReportBack() { ++_backs; }
  void ReportWheel(float notches, Vec2 position) { _nextWheel = {_nextWheel.Notches + notches, position}; }
  // Takes the next phase; the application calls it at the beginning of each step.
  void BeginFrame();
  // Forgets what is pending and cancels a touch that is down, when the game is put away.
  void Cancel();

  // The input of the running application; there always is one.
  static Input& Instance();

 private:
  Touch _current;
  std::vector<Touch> _pending;
  uint32_t _touches = 0;
  int64_t _finger = 0;
  bool _down = false;
  bool _back = false;
  int _backs = 0;
  Wheel _wheel, _nextWheel;

  Ref<const Object> _owner;
  bool _taken = false;  // also when the owner has gone
  int _spent = 0;       // frames for which further taps are left to the owner
  Vec2 _spentAt{0, 0};
};

}  // namespace engine
