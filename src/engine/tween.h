// Animations of positions, sizes, colours and other values. For other work that spans frames, use routines
// (see routine.h).
//
//   engine::Sequence pop(node);
//   pop.Append(engine::ScaleTo(node, 1.2f, 0.1f));
//   pop.Append(engine::ScaleTo(node, 1.0f, 0.1f).SetEase(Ease::OutBack));
//   pop.Insert(0.05f, engine::MoveToY(node, 2, 0.1f)).OnComplete([] { … });
//
// A tween first moves in the frame after its creation. It reads its start value when it starts to move. If
// two tweens change the same property, the later one wins. When its target is destroyed or returned to its
// pool, a tween ends without calling its callbacks. If several callbacks of a sequence are due in a frame,
// each is called once, in chronological order.
#pragma once

#include <cstddef>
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
  Restart,      // from the start values each time
  BackAndForth  // every second run goes backwards and also calls callbacks
};

// Handle of a tween; copies refer to the same tween. The setters return the tween itself and are meant to be
// called right after its creation. Once the tween has ended, they do nothing. A tween inside a sequence
// belongs to the sequence: it can't be killed or found on its own.
class Tween {
 public:
  Tween() = default;

  // Sets the ease. `overshoot`: how far an ease such as OutBack passes the target, or the amplitude of an
  // ease such as OutElastic. For a sequence, the ease applies to the timeline as a whole, which is linear by
  // default.
  Tween& SetEase(Ease ease, float overshoot = 1.70158f);
  Tween& SetEase(std::function<float(float)> ease);
  // Delays the first movement by this number of seconds.
  Tween& SetDelay(float seconds);
  // Sets the total number of runs. −1 repeats the tween for ever, which isn't allowed inside a sequence.
  Tween& SetRepeats(int count, Repeat mode = Repeat::Restart);
  // Sets a speed factor, which also applies to the delay. It may be changed while the tween runs.
  Tween& SetSpeed(float factor);
  // Makes the target value relative to the start value.
  Tween& SetRelative();
  // Sets the owner of the tween. The tween ends when its owner is destroyed or returned to its pool, and
  // KillTweens finds it by its owner. Tweens whose callbacks use `this` need an owner. Tweens that change a
  // node also end with that node.
  Tween& SetOwner(Object& owner);

  Tween& OnStart(std::function<void()> run);     // once, when it first moves (after its delay)
  Tween& OnUpdate(std::function<void()> run);    // after each movement
  Tween& OnRepeat(std::function<void()> run);    // at the end of each run, including the last
  Tween& OnComplete(std::function<void()> run);  // not when it is killed, except by Kill(true)
  Tween& OnKill(std::function<void()> run);      // when it ends, complete or killed; never inside a sequence

  // Whether the tween hasn't ended yet.
  bool IsAlive() const;
  // Jumps to a time, counted from the end of the delay, and calls the callbacks along the way. If one of the
  // tween's own callbacks calls this, the tween first finishes its step for this frame.
  void GoTo(float seconds);
  // Jumps to the end and calls the callbacks along the way. Does nothing if the tween repeats for ever.
  void Complete();
  // Ends the tween where it is. `complete`: jumps to the end first and calls the callbacks along the way.
  void Kill(bool complete = false);
  // Duration of one run in seconds, without delay and repeats.
  float Duration() const;

 protected:
  friend class Tweens;
  friend class Sequence;
  Tween(uint32_t slot, uint32_t generation) : _slot(slot), _generation(generation) {}
  TweenState* Get() const;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// Several tweens on one timeline. The sequence owns the tweens that are added to it. It plays from the next
// frame on; once it has started, nothing more can be added.
class Sequence : public Tween {
 public:
  Sequence();
  // Creates a sequence that ends when `owner` is destroyed or returned to its pool.
  explicit Sequence(Object& owner) : Sequence() { SetOwner(owner); }
  // Adds a tween at the end of the timeline.
  Sequence& Append(Tween tween);
  // Adds a tween that starts together with the tween added before it.
  Sequence& Join(Tween tween);
  // Adds a tween that starts at this time on the sequence's timeline.
  Sequence& Insert(float seconds, Tween tween);
  Sequence& AppendInterval(float seconds);
  Sequence& AppendCallback(std::function<void()> run);
  Sequence& InsertCallback(float seconds, std::function<void()> run);

 private:
  Sequence& InsertAt(double start, Tween tween);
};

// Move a node to a local position, to a position in the world, or along one local axis.
Tween MoveTo(Node& node, Vec3 to, float seconds);
Tween MoveToWorld(Node& node, Vec3 to, float seconds);
Tween MoveToX(Node& node, float to, float seconds);
Tween MoveToY(Node& node, float to, float seconds);
Tween ScaleTo(Node& node, Vec3 to, float seconds);
Tween ScaleTo(Node& node, float to, float seconds);
Tween ScaleToX(Node& node, float to, float seconds);
Tween ScaleToY(Node& node, float to, float seconds);
// Rotate a node to these angles, or about z only. The node turns the shortest way. With SetRelative, it can
// also turn by more than half a turn.
Tween RotateTo(Node& node, Vec3 degrees, float seconds);
Tween RotateTo(Node& node, float degrees, float seconds);
// Makes the scale swing around its original value, weaker each time, and return to it. The first swing
// changes the scale by `amount`. `elasticity`: strength of the swings in the opposite direction; 0 for none.
Tween PunchScale(Node& node, Vec3 amount, float seconds, int swingsPerSecond = 10, float elasticity = 1);
// Animate a number, colour or vector that is read and written by functions. `owner`: the tween ends when this
// object is destroyed or returned to its pool; may be null.
Tween Animate(Object* owner, std::function<float()> read, std::function<void(float)> write, float to,
              float seconds);
Tween Animate(Object* owner, std::function<Color()> read, std::function<void(Color)> write, Color to,
              float seconds);
Tween Animate(Object* owner, std::function<Vec3()> read, std::function<void(Vec3)> write, Vec3 to,
              float seconds);
// Run the action once, after `seconds` of game time, unless its owner is destroyed or returned to its pool
// first. Pass null instead of an owner only if the action uses no object. SetRepeats doesn't repeat the
// action; it only calls OnRepeat after each interval.
Tween CallLater(Object& owner, float seconds, std::function<void()> run);
Tween CallLater(std::nullptr_t, float seconds, std::function<void()> run);

// Ends all tweens of the object, and returns how many there were. `complete`: jumps to their ends first and
// calls the callbacks along the way.
int KillTweens(Object& target, bool complete = false);

// Runs all tweens. The loop owns the only instance.
class Tweens {
 public:
  Tweens();
  ~Tweens();
  void Step(float seconds);
  // Ends all tweens without calling their callbacks.
  void KillAll();
  // Number of tweens. Those inside a sequence don't count.
  int Count() const;

  struct Store;

 private:
  friend class Tween;
  friend class Sequence;
  std::unique_ptr<Store> _store;
};

}  // namespace engine
