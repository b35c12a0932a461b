// Movements over time, for looks. What has to happen in order belongs into routines.
//
//   engine::Sequence pop;
//   pop.Append(engine::ScaleTo(node, 1.2f, 0.1f)).Append(engine::ScaleTo(node, 1.0f,
//   0.1f).SetEase(Ease::OutBack)); pop.Insert(0.05f, engine::FadeTo(*sprite, 0, 0.1f)).OnComplete([…] { … });
//
// A tween starts with the next step after it was made. It reads its start value when it starts to move, ends
// quietly when its target is gone (or back in its pool), and the later of two tweens of one property wins.
// Time left over at the end of one step of a sequence goes into the next; a long frame or a jump calls every
// passed callback once, in order. An empty sequence is complete at the next step. Callbacks are guarded;
// exceptions are reported.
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

enum class Repeat : uint8_t { Restart, BackAndForth, Incremental };

// Refers to a tween; reads as ended once it is complete or killed. Copies mean the same tween. The setters
// return the tween itself and are meant for the moment of making; on an ended tween they do nothing.
class Tween {
 public:
  Tween() = default;

  Tween& SetEase(Ease ease, float overshoot = 1.70158f);
  Tween& SetEase(std::function<float(float)> ease);
  // Waits that long before the first movement.
  Tween& SetDelay(float seconds);
  // How often it runs in all; −1 is for ever. Inside a sequence only counted repeats are possible.
  Tween& SetRepeats(int count, Repeat how = Repeat::Restart);
  // Time runs that much faster; may be changed while it runs.
  Tween& SetSpeed(float factor);
  // The target value is added to the value at the start.
  Tween& SetRelative();
  // Jumps to the given value at once and moves from there to where the target was.
  Tween& SetFrom();
  // The object that KillTweens finds it by, and that it ends with. Movements have their node already.
  Tween& SetTarget(Object& target);

  Tween& OnStart(std::function<void()> run);     // once, when it first moves (after its delay)
  Tween& OnUpdate(std::function<void()> run);    // after each movement
  Tween& OnRepeat(std::function<void()> run);    // at the end of each repeat, the last included
  Tween& OnComplete(std::function<void()> run);  // not when it is killed, unless killed with completion
  Tween& OnKill(std::function<void()> run);      // when it ends, however it ends

  // Whether it exists and has not ended; paused ones are alive too.
  bool Alive() const;
  bool Playing() const;
  void Pause();
  void Play();
  // Begins again from its start values.
  void Restart();
  // Jumps to that time from its beginning (delay not counted); passed callbacks are called.
  void GoTo(float seconds);
  // Goes to the end at once, with callbacks.
  void Complete();
  // Ends it where it is, or at its end with callbacks when told to complete.
  void Kill(bool complete = false);
  float Elapsed() const;
  // Seconds of one run without delay and repeats.
  float Duration() const;

 protected:
  friend class Tweens;
  friend class Sequence;
  explicit Tween(uint32_t slot, uint32_t generation) : _slot(slot), _generation(generation) {}
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// Several tweens on one timeline. What is put in belongs to the sequence from then on. It makes its own tween
// at once and plays with the next step.
class Sequence : public Tween {
 public:
  Sequence();
  // At the end of the timeline.
  Sequence& Append(Tween tween);
  // Together with what was appended last.
  Sequence& Join(Tween tween);
  // At a time from the beginning.
  Sequence& Insert(float seconds, Tween tween);
  Sequence& Prepend(Tween tween);
  Sequence& AppendInterval(float seconds);
  Sequence& PrependInterval(float seconds);
  Sequence& AppendCallback(std::function<void()> run);
  Sequence& InsertCallback(float seconds, std::function<void()> run);
};

// Local place, world place, one axis of the local place.
Tween MoveTo(Node& node, Vec3 to, float seconds);
Tween MoveToWorld(Node& node, Vec3 to, float seconds);
Tween MoveToX(Node& node, float to, float seconds);
Tween MoveToY(Node& node, float to, float seconds);
Tween MoveToZ(Node& node, float to, float seconds);
// Along a smooth curve through the points, in world space when told.
Tween MoveAlong(Node& node, std::vector<Vec3> points, float seconds, bool world = false);
// To the place in an arc of that height, in that many jumps.
Tween JumpTo(Node& node, Vec3 to, float height, int jumps, float seconds);
Tween ScaleTo(Node& node, Vec3 to, float seconds);
Tween ScaleTo(Node& node, float to, float seconds);
Tween ScaleToX(Node& node, float to, float seconds);
Tween ScaleToY(Node& node, float to, float seconds);
// Turns to these angles; the short way unless `full`, which counts every turn (360 is one turn).
Tween TurnTo(Node& node, Vec3 degrees, float seconds, bool full = false);
Tween TurnTo(Node& node, float degrees, float seconds, bool full = false);
// Swings out by the amount and back; the rest value is restored at the end.
Tween PunchScale(Node& node, Vec3 amount, float seconds, int swings = 10, float elasticity = 1);
Tween PunchPosition(Node& node, Vec3 amount, float seconds, int swings = 10, float elasticity = 1);
Tween PunchRotation(Node& node, Vec3 amount, float seconds, int swings = 10, float elasticity = 1);
// Trembles around the rest value by chance (of looks), and comes back to it.
Tween ShakePosition(Node& node, float seconds, Vec3 strength, int swings = 10, float randomness = 90,
                    bool fade = true);
Tween ShakeRotation(Node& node, float seconds, Vec3 strength, int swings = 10, float randomness = 90,
                    bool fade = true);
Tween ShakeScale(Node& node, float seconds, Vec3 strength, int swings = 10, float randomness = 90,
                 bool fade = true);
// Any number, colour or vector with its own way to read and write it. `owner` is what it ends with; it may be
// none.
Tween Animate(Object* owner, std::function<float()> read, std::function<void(float)> write, float to,
              float seconds);
Tween Animate(Object* owner, std::function<Color()> read, std::function<void(Color)> write, Color to,
              float seconds);
Tween Animate(Object* owner, std::function<Vec3()> read, std::function<void(Vec3)> write, Vec3 to,
              float seconds);
// Runs the action once after that much game time.
Tween CallLater(float seconds, std::function<void()> run);

// Ends all tweens of the object, where they are or at their end. Returns how many.
int KillTweens(Object& target, bool complete = false);
bool HasTweens(Object& target);

// Steps all tweens; the loop owns one.
class Tweens {
 public:
  Tweens();
  ~Tweens();
  void Step(float seconds);
  void KillAll();
  int Count() const;

 private:
  friend class Tween;
  friend class Sequence;
  struct Store;
  std::unique_ptr<Store> _store;
};

}  // namespace engine
