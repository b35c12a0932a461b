// What a running tween is made of; only the sources of the tweens include this.
#pragma once

#include <deque>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/tween.h"

namespace engine {

// What a tween changes over time.
class Movement {
 public:
  virtual ~Movement() = default;
  // Reads the start value.
  virtual void Begin(bool relative) = 0;
  // Writes the value at a fraction of the way; less than 0 and more than 1 lie beyond its ends.
  virtual void Place(float fraction) = 0;
};

// All times are seconds on the tween's own clock, where 0 is its first movement, after the delay.
struct TweenState {
  enum class Kind : uint8_t { Movement, Sequence, Call };

  Kind What = Kind::Movement;
  bool Alive = false;
  bool Playing = true;
  bool Relative = false;
  bool Begun = false;   // the start value is read, and OnStart was called
  bool Inside = false;  // one of its callbacks may be running
  engine::Ease Ease = engine::Ease::Default;
  Repeat How = Repeat::Restart;
  float Overshoot = 0;
  int Repeats = 1;
  int Run = 0;  // the run that it is in
  uint32_t Slot = 0;
  uint32_t Generation = 1;
  uint64_t Born = 0;  // the frame in which it was made
  double Delay = 0, Duration = 0, Speed = 1;
  double Clock = 0;  // what has passed for one that plays on its own, delay included
  double At = -1;    // how far it has come
  std::optional<double> Jump;
  std::optional<Ref<Object>> Moved, Owner;
  std::unique_ptr<engine::Movement> Movement;

  // Sequences: what is in it by start time, where the last one was put, and how far its timeline has come.
  std::vector<TweenState*> Children;
  double LastStart = 0, Inner = -1;
  // Inside a sequence: which, and from when on.
  TweenState* Parent = nullptr;
  double Start = 0;

  std::function<float(float)> OwnEase;
  std::function<void()> OnStart, OnUpdate, OnRepeat, OnComplete, OnKill;

  double Total() const {
    if (Repeats < 0 && Duration > 0) return std::numeric_limits<double>::infinity();
    return Duration * std::max(Repeats, 1);
  }
  // Whether what it moves or belongs to is gone.
  bool Lost() const { return (Moved && !*Moved) || (Owner && !*Owner); }
  // Whose callbacks it has: for logs.
  Ref<Object> Whose() const { return Owner ? *Owner : Moved.value_or(nullptr); }
  float Eased(float t) const { return OwnEase ? OwnEase(t) : engine::Eased(Ease, t, Overshoot); }
};

struct Tweens::Store {
  std::deque<TweenState> Slots{1};  // never moves its elements; slot 0 is none
  std::vector<uint32_t> Free;
  std::vector<uint32_t> Roots;  // those that play on their own, in the order of making; 0 where one has left

  // The store of the running loop.
  static Store& Current();

  TweenState& Make(TweenState::Kind what, double duration, Object* moved);
  Tween Handle(const TweenState& state) const;
  // Goes to a time on its own clock, calling what it passes.
  void Go(TweenState& root, double to);
  void End(TweenState& root);
  // Forgets those that have ended.
  void Clean();
  void Release(TweenState& state);
};

}  // namespace engine
