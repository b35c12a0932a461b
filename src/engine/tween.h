// Movements over time, for looks. What has to happen in order belongs into routines.
//
//   engine::Sequence pop(node);
//   pop.Append(engine::ScaleTo(node, 1.2f, 0.1f));
//   pop.Append(engine::ScaleTo(node, 1.0f, 0.1f).SetEase(Ease::OutBack));
//   pop.Insert(0.05f, engine::MoveToY(node, 2, 0.1f)).OnComplete([] { … });
//
// A tween first moves in the frame after the one in which it was made. It reads its start value when it
// starts to move, and the later of two tweens of one property wins. When its target is gone (or back in its
// pool) it ends quietly: none of its callbacks is called any more. Time left over at the end of one step of a
// sequence goes into the next; a long frame or a jump calls every passed callback once, in order of time. An
// empty sequence is complete at the next step. Callbacks are guarded: exceptions are reported.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {

class Tweens;
struct TweenState;

enum class Repeat : uint8_t {
  Restart,       // from the start values each time
  BackAndForth,  // every second time backwards, calling what it passes on the way back, too
  Incremental    // movements only: from where the last time ended
};

// Refers to a tween; reads as ended once it is complete or killed. Copies mean the same tween. The setters
// return the tween itself and are meant for the moment of making; on an ended tween they do nothing. Inside a
// sequence a tween belongs to the sequence: it can't be played, killed or found on its own.
class Tween {
 public:
  Tween() = default;

  // Back eases take how far they pass the target, elastic ones their amplitude. For a sequence the ease bends
  // its whole timeline (straight when nothing is said).
  Tween& SetEase(Ease ease, float overshoot = 1.70158f);
  Tween& SetEase(std::function<float(float)> ease);
  // Waits that long before the first movement.
  Tween& SetDelay(float seconds);
  // How often it runs in all; −1 is for ever, which is not possible inside a sequence.
  Tween& SetRepeats(int count, Repeat how = Repeat::Restart);
  // Time runs that much faster, delay included; may be changed while it runs.
  Tween& SetSpeed(float factor);
  // The target value is added to the value at the start.
  Tween& SetRelative();
  // The object that KillTweens finds it by, and that it ends with: give one to whatever has callbacks that
  // use `this`. Movements have their node already and end with either.
  Tween& SetTarget(Object& target);

  Tween& OnStart(std::function<void()> run);     // once, when it first moves (after its delay)
  Tween& OnUpdate(std::function<void()> run);    // after each movement
  Tween& OnRepeat(std::function<void()> run);    // at the end of each repeat, the last included
  Tween& OnComplete(std::function<void()> run);  // not when it is killed, unless killed with completion
  Tween& OnKill(std::function<void()> run);      // when it ends, complete or killed

  // Whether it exists and has not ended; paused ones are alive too.
  bool Alive() const;
  bool Playing() const;
  void Pause();
  void Play();
  // Jumps to that time from its beginning (delay not counted); passed callbacks are called. Called from
  // inside one of its own callbacks, this jump and the next one wait until the running step is over.
  void GoTo(float seconds);
  // Goes to the end at once, with callbacks. One that runs for ever has no end and goes on.
  void Complete();
  // Ends it where it is, or at its end with callbacks when told to complete.
  void Kill(bool complete = false);
  // Seconds of one run without delay and repeats.
  float Duration() const;

 protected:
  friend class Tweens;
  friend class Sequence;
  Tween(uint32_t slot, uint32_t generation) : _slot(slot), _generation(generation) {}
  TweenState* Get() const;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// Several tweens on one timeline. What is put in belongs to the sequence from then on. It makes its own tween
// at once, plays from the next frame on, and takes nothing more once it has begun.
class Sequence : public Tween {
 public:
  Sequence();
  // One that ends with its owner.
  explicit Sequence(Object& owner) : Sequence() { SetTarget(owner); }
  // At the end of the timeline.
  Sequence& Append(Tween tween);
  // Beginning together with what was put in last.
  Sequence& Join(Tween tween);
  // At a time from the beginning.
  Sequence& Insert(float seconds, Tween tween);
  Sequence& AppendInterval(float seconds);
  Sequence& AppendCallback(std::function<void()> run);
  Sequence& InsertCallback(float seconds, std::function<void()> run);

 private:
  Sequence& Put(double start, Tween tween);
};

// Local place, world place, one axis of the local place.
Tween MoveTo(Node& node, Vec3 to, float seconds);
Tween MoveToWorld(Node& node, Vec3 to, float seconds);
Tween MoveToX(Node& node, float to, float seconds);
Tween MoveToY(Node& node, float to, float seconds);
Tween ScaleTo(Node& node, Vec3 to, float seconds);
Tween ScaleTo(Node& node, float to, float seconds);
Tween ScaleToX(Node& node, float to, float seconds);
Tween ScaleToY(Node& node, float to, float seconds);
// Turns to these angles, or about z only; the short way unless `full` or relative, which count every turn
// (360 is one turn).
Tween TurnTo(Node& node, Vec3 degrees, float seconds, bool full = false);
Tween TurnTo(Node& node, float degrees, float seconds, bool full = false);
// Swings out by the amount and back, `swings` times a second and weaker each time; 0 elasticity never swings
// to the other side. The rest value is restored at the end.
Tween PunchScale(Node& node, Vec3 amount, float seconds, int swings = 10, float elasticity = 1);
// Any number, colour or vector with its own way to read and write it. `owner` is what it ends with; it may be
// none.
Tween Animate(Object* owner, std::function<float()> read, std::function<void(float)> write, float to,
              float seconds);
Tween Animate(Object* owner, std::function<Color()> read, std::function<void(Color)> write, Color to,
              float seconds);
Tween Animate(Object* owner, std::function<Vec3()> read, std::function<void(Vec3)> write, Vec3 to,
              float seconds);
// Runs the action once after that much game time. With SetRepeats, OnRepeat is called that often.
Tween CallLater(float seconds, std::function<void()> run);

// Ends all tweens of the object, where they are or at their end. Returns how many.
int KillTweens(Object& target, bool complete = false);

// Steps all tweens; the loop owns one.
class Tweens {
 public:
  Tweens();
  ~Tweens();
  void Step(float seconds);
  // Ends all, without callbacks.
  void KillAll();
  // Those that run on their own; what is inside a sequence doesn't count.
  int Count() const;

  struct Store;

 private:
  friend class Tween;
  friend class Sequence;
  std::unique_ptr<Store> _store;
};

}  // namespace engine
