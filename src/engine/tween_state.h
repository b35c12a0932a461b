// Internal state of tweens. Only the source files of the tweens include this header.
#pragma once

#include <deque>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/tween.h"

namespace engine {

// Reads and sets the value that a tween changes over time.
class Movement {
 public:
  virtual ~Movement() = default;
  // Reads the start value.
  virtual void Begin(bool relative) = 0;
  // Sets the value for this fraction of the way from start to end. `fraction` is below 0 or above 1 when an
  // ease overshoots.
  virtual void Apply(float fraction) = 0;
};

// State of a tween. All times are in seconds on the tween's own clock, which is 0 at the first movement,
// after the delay.
struct TweenState {
  enum class Kind : uint8_t { Movement, Sequence, Call };

  Kind Type = Kind::Movement;
  bool IsAlive = false;
  bool Relative = false;
  bool HasBegun = false;   // whether the start value was read and OnStart called
  bool IsSeeking = false;  // whether `SeekTo` is running; a callback may then call it again
  engine::Ease Ease = engine::Ease::Default;
  Repeat RepeatMode = Repeat::Restart;
  float Overshoot = 0;
  int Repeats = 1;
  int RunIndex = 0;
  uint32_t Slot = 0;
  uint32_t Generation = 1;
  uint64_t CreatedFrame = 0;
  double Delay = 0, Duration = 0, Speed = 1;
  double ElapsedTime = 0;  // time passed, including the delay; not used inside a sequence
  double CurrentTime = -1;
  std::optional<double> PendingSeek;
  std::optional<Ref<Object>> MovedObject, Owner;
  std::unique_ptr<engine::Movement> Movement;

  // For sequences: their tweens in order of start time, the start time of the tween that was added last, and
  // the current time of the timeline.
  std::vector<TweenState*> Children;
  double LastChildStart = 0, TimelineTime = -1;
  // For tweens inside a sequence: the sequence, and the start time in it.
  TweenState* Parent = nullptr;
  double StartInParent = 0;

  std::function<float(float)> CustomEase;
  std::function<void()> OnStart, OnUpdate, OnRepeat, OnComplete, OnKill;

  double TotalDuration() const {
    if (Repeats < 0 && Duration > 0) return std::numeric_limits<double>::infinity();
    return Duration * std::max(Repeats, 1);
  }
  // Whether the tween moves this object or is owned by it.
  bool BelongsTo(const Object& object) const {
    return (MovedObject && *MovedObject == &object) || (Owner && *Owner == &object);
  }
  // Whether the moved object or the owner is gone.
  bool IsOwnerGone() const { return (MovedObject && !*MovedObject) || (Owner && !*Owner); }
  Ref<Object> CallbackOwner() const { return Owner ? *Owner : MovedObject.value_or(nullptr); }
  float Eased(float t) const { return CustomEase ? CustomEase(t) : engine::Eased(Ease, t, Overshoot); }
};

struct Tweens::Store {
  std::deque<TweenState> Slots{1};  // a deque never moves its elements; slot 0 stands for null
  std::vector<uint32_t> FreeSlots;
  std::vector<uint32_t> Roots;  // tweens outside sequences, in order of creation; 0 where one was removed

  // The tween store of the running game loop.
  static Store& Current();

  TweenState& Make(TweenState::Kind type, double duration, Object* moved);
  Tween Handle(const TweenState& state) const;
  // Sets the current time of a tween, and calls all callbacks between the old time and the new one.
  void SeekTo(TweenState& root, double to);
  void End(TweenState& root);
  // Hands a tween over to a sequence, which runs it from now on.
  void MoveToSequence(TweenState& child, TweenState& sequence);
  void RemoveEnded();
  void Release(TweenState& state);
};

}  // namespace engine
