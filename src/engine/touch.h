// Input by touch or mouse, one touch at a time, and by the mouse wheel and the back key.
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
  uint32_t Number = 0;  // 1 for the first touch, and so on; unchanged after the touch has ended
};

// Movement of the mouse wheel, or of two fingers on a touchpad.
struct Wheel {
  float Notches = 0;    // in this frame; positive if the wheel turns away from the player
  Vec2 Position{0, 0};  // of the mouse, in the same unit as touches
};

// Input from the system. Each frame gets only one phase of a touch, so that even a quick tap begins and ends
// in different frames. While a finger is down, others are ignored.
class Input {
 public:
  // The touch in this frame; its phase is None if nothing touches the screen.
  const Touch& Current() const { return _current; }
  const Wheel& CurrentWheel() const { return _wheel; }
  // Whether the back key went down in this frame.
  bool IsBackPressed() const { return _back; }

  // --- Owner of the touch ---

  // Claims the touch for an object. Must be called in the frame in which the touch begins. Returns false if
  // another object has already claimed the touch. The claim lasts until the finger is lifted, even if the
  // object disappears. Unclaimed touches go to the board.
  bool ClaimTouch(const Object& owner);
  // Whether the touch is unclaimed or belongs to `owner`, which may be null.
  bool IsFreeFor(const Object* owner) const { return !_isClaimed || (owner && _owner == owner); }
  // Claims taps in the same place within the next `frames` frames for the owner of this touch. Called when a
  // touch has had an effect, such as closing a dialog: the player may tap again before noticing the effect,
  // and that tap must not reach an object that has just appeared there.
  void ClaimNextTaps(int frames = 20);

  // Report input from the system. Called by the application, or by a test, at any time between frames.
  void ReportTouch(int64_t finger, TouchPhase phase, Vec2 position);
  void ReportBack() { ++_pendingBacks; }
  void ReportWheel(float notches, Vec2 position) { _nextWheel = {_nextWheel.Notches + notches, position}; }
  // Moves on to the next phase of the touch. The application calls this at the beginning of each step, except
  // while game time is paused.
  void BeginFrame();
  // Drops pending events and cancels the current touch, for example when the game goes to the background.
  void Cancel();

  // The input of the running application; it always exists.
  static Input& Instance();

 private:
  void AdvanceTouch();

  Touch _current;
  std::vector<Touch> _pending;
  uint32_t _touchCount = 0;
  int64_t _finger = 0;
  bool _down = false;
  bool _back = false;
  int _pendingBacks = 0;
  Wheel _wheel, _nextWheel;

  Ref<const Object> _owner;
  bool _isClaimed = false;     // stays true if the owner is destroyed
  int _claimedFramesLeft = 0;  // number of frames in which further taps belong to the owner
  Vec2 _claimedPosition{0, 0};
};

}  // namespace engine
