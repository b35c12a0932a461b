#include "engine/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/backdrop.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/tween_state.h"

namespace engine {
namespace {

using Kind = TweenState::Kind;

// Times count as equal if their difference is smaller than this.
constexpr double TimeTolerance = 1e-7;
// Head start of each tween, in seconds. Without it, rounding errors could delay the tween's end by a frame.
constexpr double RoundingMargin = 1e-5;

// If the time is very close to the start or end of a run (one repetition of the tween), returns exactly that
// time.
double SnapToRunEdge(const TweenState& tween, double time) {
  const double run = tween.Duration > 0 ? std::max(0.0, std::round(time / tween.Duration)) : 0;
  const double edge = run * tween.Duration;
  return std::abs(time - edge) < TimeTolerance ? edge : time;
}

// Converts a time on a sequence's timeline into the local time of one of its tweens.
double ToChildTime(const TweenState& child, double time) {
  return SnapToRunEdge(child, (time - child.StartInParent) * child.Speed - child.Delay);
}

// Returns the nearest time at which a run (one repetition of the tween) starts or ends: after `time`, or
// before it if `forward` is false. If there is none, the result is infinite.
double NextRunEdge(const TweenState& tween, double time, bool forward) {
  constexpr double never = std::numeric_limits<double>::infinity();
  const double total = tween.TotalDuration();
  if (forward) {
    if (time < 0) return 0;
    if (time >= total) return never;
    return (std::floor(time / tween.Duration + TimeTolerance) + 1) * tween.Duration;
  }
  if (time > total) return total;
  if (time <= 0) return -never;
  return (std::ceil(time / tween.Duration - TimeTolerance) - 1) * tween.Duration;
}

// Returns the index of the run (repetition of the tween) in progress at a given time. The boundary between
// two runs belongs to the one that the tween is leaving.
int RunAt(const TweenState& tween, double time, bool forward) {
  if (tween.Duration <= 0) return 0;
  const double runs = time / tween.Duration;
  const double run = forward ? std::ceil(runs - TimeTolerance) - 1 : std::floor(runs + TimeTolerance);
  return int(std::clamp(run, 0.0, tween.Repeats < 0 ? 1e9 : std::max(tween.Repeats - 1, 0)));
}

// Converts the time of a tween into the time within one of its runs (repetitions). In runs that go backwards,
// the result decreases.
double TimeWithinRun(const TweenState& tween, double time, int run) {
  const double local = time - run * tween.Duration;
  return tween.RepeatMode == Repeat::BackAndForth && run % 2 ? tween.Duration - local : local;
}

bool IsLinear(const TweenState& tween) { return tween.Ease == Ease::Linear && !tween.CustomEase; }

double FirstChildEventTime(const TweenState& sequence, double from, double to);

// Returns the first time on the way from `from` to `to` at which a tween starts or ends, or a callback is
// due; `to` if there is none. The way may lead backwards.
double FirstEventTime(const TweenState& tween, double from, double to) {
  const bool forward = to > from;
  const auto isOnTheWay = [&](double time) {
    return forward ? from < time && time < to : to < time && time < from;
  };
  if (tween.Type == Kind::Call) return isOnTheWay(0) ? 0 : to;
  const double edge = NextRunEdge(tween, from, forward);
  const double end = isOnTheWay(edge) ? edge : to;
  // The times of events inside an eased sequence are unknown, because eases can't be inverted.
  if (tween.Type != Kind::Sequence || !IsLinear(tween)) return end;
  // Searches the tweens of the sequence, on the clock of the current run, for an event before `end`.
  const int run = RunAt(tween, end, forward);
  const double innerFrom = TimeWithinRun(tween, from, run), innerEnd = TimeWithinRun(tween, end, run);
  const double innerEvent = FirstChildEventTime(tween, innerFrom, innerEnd);
  if (innerEvent == innerEnd) return end;
  const double distance = std::abs(innerEvent - innerFrom);  // the same on both clocks
  return forward ? from + distance : from - distance;
}

// Returns the first time on the way from `from` to `to` at which a tween inside the sequence starts or ends,
// or a callback is due; `to` if there is none. These times are on the sequence's timeline.
double FirstChildEventTime(const TweenState& sequence, double from, double to) {
  double first = to;
  for (const TweenState* child : sequence.Children) {
    const double childTo = ToChildTime(*child, first);  // later events don't matter
    const double event = FirstEventTime(*child, ToChildTime(*child, from), childTo);
    const bool hasEvent = event != childTo;
    if (hasEvent) first = child->StartInParent + (event + child->Delay) / child->Speed;
  }
  return first;
}

// Moves a tween, and all tweens inside it, to another time, and calls the callbacks along the way. Stops if a
// callback kills the tween.
class Seeker {
 public:
  // `isSilent`: jumps to the new time without calling callbacks.
  Seeker(const TweenState& root, bool isSilent) : _root(root), _isSilent(isSilent) {}

  // Moves the tween in steps that end at the start or end of a run (one repetition), because callbacks may be
  // due there.
  void Seek(TweenState& tween, double to) {
    if (tween.Type == Kind::Call) return SeekCallback(tween, to);
    const bool isBefore = tween.CurrentTime < 0 && to < 0;
    const bool isAfter = std::min(tween.CurrentTime, to) > tween.TotalDuration();
    if (isBefore || isAfter) tween.CurrentTime = to;
    while (tween.CurrentTime != to && _root.IsAlive && !tween.IsOwnerGone()) {
      const bool forward = to > tween.CurrentTime;
      // Skips the time before the tween starts and after it ends, because nothing moves then. If the tween
      // has no duration, that would also skip its only run, which starts and ends at 0.
      const double from =
          tween.Duration > 0 ? std::clamp(tween.CurrentTime, 0.0, tween.TotalDuration()) : tween.CurrentTime;
      const double edge = NextRunEdge(tween, from, forward);
      const bool reachesEdge = forward ? edge <= to : edge >= to;
      SeekWithinRun(tween, reachesEdge ? edge : to, reachesEdge);
    }
  }

 private:
  // Runs the callback if its time, which is 0 on its own clock, is on the way.
  void SeekCallback(TweenState& callback, double to) {
    const double from = std::exchange(callback.CurrentTime, to);
    const bool passesForward = from < 0 && to >= 0, passesBackward = from > 0 && to <= 0;
    if (passesForward || passesBackward) Call(callback, callback.OnComplete);
  }

  // Moves a tween within one of its runs (repetitions). `isRunEdge`: whether `to` is exactly the start or end
  // of the run.
  void SeekWithinRun(TweenState& tween, double to, bool isRunEdge) {
    const bool forward = to > tween.CurrentTime;
    tween.CurrentTime = to;
    const int run = RunAt(tween, to, forward);
    if (run != tween.RunIndex) EnterRun(tween, run, forward);
    const double total = tween.TotalDuration(), local = TimeWithinRun(tween, to, run);
    const bool isWithin = to >= 0 && to <= total;  // neither in the delay nor after the end
    if (isWithin && !std::exchange(tween.HasBegun, true)) Begin(tween);
    if (tween.Type == Kind::Sequence) SeekTimeline(tween, isWithin ? EasedTime(tween, local) : local);
    if (!isWithin) return;
    if (tween.Movement && !tween.IsOwnerGone()) Apply(tween, local);
    Call(tween, tween.OnUpdate);
    const bool hasCompletedRun = forward && isRunEdge;
    if (hasCompletedRun) Call(tween, tween.OnRepeat);
    if (hasCompletedRun && to == total) Call(tween, tween.OnComplete);
  }

  void Begin(TweenState& tween) {
    if (tween.Movement) tween.Movement->Begin(tween.Relative);
    Call(tween, tween.OnStart);
  }

  // Starts a new run of a tween. First resets the tweens of a sequence to their start, or to their end if
  // time runs backwards, without calling callbacks. Sequences that go back and forth aren't reset.
  void EnterRun(TweenState& tween, int run, bool forward) {
    tween.RunIndex = run;
    if (tween.Type == Kind::Sequence && tween.RepeatMode != Repeat::BackAndForth)
      Seeker(_root, true).SeekTimeline(tween, forward ? -1 : tween.Duration + 1);
  }

  static double EasedTime(const TweenState& tween, double local) {
    if (IsLinear(tween) || tween.Duration <= 0) return local;
    return tween.Duration * std::clamp(double(tween.Eased(float(local / tween.Duration))), 0.0, 1.0);
  }

  static void Apply(TweenState& tween, double local) {
    const float fraction = tween.Duration > 0 ? float(std::clamp(local / tween.Duration, 0.0, 1.0)) : 1.0f;
    tween.Movement->Apply(tween.Eased(fraction));
  }

  // Moves the timeline of a sequence to another time. Stops at each event along the way, so that the
  // callbacks run in chronological order; a silent seeker has none to call.
  void SeekTimeline(TweenState& sequence, double to) {
    const std::vector<TweenState*>& children = sequence.Children;
    while (sequence.TimelineTime != to) {
      const bool forward = to > sequence.TimelineTime;
      sequence.TimelineTime = _isSilent ? to : FirstChildEventTime(sequence, sequence.TimelineTime, to);
      for (size_t i = 0; i < children.size(); ++i) {
        TweenState& child = *children[forward ? i : children.size() - 1 - i];
        Seek(child, ToChildTime(child, sequence.TimelineTime));
        if (!_root.IsAlive) return;
      }
    }
  }

  // Runs a callback. It may replace itself while it runs, so it is kept in a local variable.
  void Call(const TweenState& tween, std::function<void()>& callback) {
    if (!callback || _isSilent || !_root.IsAlive || tween.IsOwnerGone()) return;
    std::function<void()> run = std::exchange(callback, nullptr);
    RunGuarded("Tween", tween.CallbackOwner() ? tween.CallbackOwner() : _root.CallbackOwner(), run);
    if (!callback) callback = std::move(run);
  }

  const TweenState& _root;
  bool _isSilent;
};

}  // namespace

Tweens::Store& Tweens::Store::Current() { return *Loop::Instance()->Tweens()._store; }

TweenState& Tweens::Store::Make(Kind type, double duration, Object* moved) {
  if (FreeSlots.empty()) {
    FreeSlots.push_back(uint32_t(Slots.size()));
    Slots.emplace_back().Slot = FreeSlots.back();
  }
  TweenState& state = Slots[FreeSlots.back()];
  FreeSlots.pop_back();
  state.Type = type;
  state.IsAlive = true;
  state.Duration = std::max(duration, 0.0);
  state.ElapsedTime = RoundingMargin;
  state.CreatedFrame = Loop::Instance()->FrameNumber();
  if (moved) state.MovedObject = moved;
  if (type == Kind::Sequence) state.Ease = Ease::Linear;
  Roots.push_back(state.Slot);
  return state;
}

Tween Tweens::Store::Handle(const TweenState& state) const { return Tween(state.Slot, state.Generation); }

void Tweens::Store::SeekTo(TweenState& root, double to) {
  root.PendingSeek = to;
  if (std::exchange(root.IsSeeking, true))
    return;  // an outer call is already in the loop below, and will do this jump
  const bool succeeded = RunGuarded("Tween", root.CallbackOwner(), [&] {
    while (root.IsAlive && root.PendingSeek) {
      const double next = *std::exchange(root.PendingSeek, std::nullopt);
      Seeker(root, false).Seek(root, SnapToRunEdge(root, next));
    }
  });
  root.IsSeeking = false;
  if (root.CurrentTime >= root.TotalDuration() || !succeeded) End(root);
}

void Tweens::Store::End(TweenState& root) {
  if (std::exchange(root.IsAlive, false) && root.OnKill && !root.IsOwnerGone())
    RunGuarded("Tween", root.CallbackOwner(), root.OnKill);
}

// Releases all tweens that have ended, and only then filters the list: destroying what their callbacks have
// captured may call code that creates new tweens.
void Tweens::Store::RemoveEnded() {
  for (size_t i = 0; i < Roots.size(); ++i) {
    TweenState& state = Slots[Roots[i]];
    const bool isPlaceholder = Roots[i] == 0;  // of a tween that was moved to a sequence
    if (isPlaceholder || state.IsAlive) continue;
    Roots[i] = 0;
    Release(state);
  }
  std::erase(Roots, 0);
}

void Tweens::Store::MoveToSequence(TweenState& child, TweenState& sequence) {
  // Searches from the end, where the newest tweens are. All tweens outside sequences are in the list.
  *std::find(Roots.rbegin(), Roots.rend(), child.Slot) = 0;
  child.IsAlive = false;
  child.Parent = &sequence;
}

void Tweens::Store::Release(TweenState& state) {
  for (TweenState* child : state.Children) Release(*child);
  const uint32_t slot = state.Slot, generation = state.Generation + 1;
  std::vector<TweenState*> children = std::move(state.Children);  // the next sequence reuses their memory
  children.clear();
  state = {};
  state.Children = std::move(children);
  state.Slot = slot;
  state.Generation = generation;
  FreeSlots.push_back(slot);
}

namespace {

// Whether a tween is paused. Tweens that repeat for ever are paused while their node is behind a dialog.
bool IsPaused(const TweenState& state) {
  if (state.Repeats >= 0 || !state.MovedObject || Backdrop::Dimming().IsFree()) return false;
  const Object* moved = state.MovedObject->Get();
  if (const auto* component = dynamic_cast<const Component*>(moved)) moved = &component->Host();
  const auto* node = dynamic_cast<const Node*>(moved);
  return node && Backdrop::IsPaused(*node);
}

}  // namespace

Tweens::Tweens() : _store(std::make_unique<Store>()) {}
Tweens::~Tweens() = default;

void Tweens::Step(float seconds) {
  const uint64_t frame = Loop::Instance()->FrameNumber();
  const size_t count = _store->Roots.size();
  for (size_t i = 0; i < count; ++i) {
    TweenState& state = _store->Slots[_store->Roots[i]];
    if (!state.IsAlive || state.CreatedFrame == frame || IsPaused(state)) continue;
    state.ElapsedTime += double(seconds) * state.Speed;
    if (state.IsOwnerGone())
      state.IsAlive = false;
    else if (state.ElapsedTime >= state.Delay)
      _store->SeekTo(state, state.ElapsedTime - state.Delay);
  }
  _store->RemoveEnded();
}

void Tweens::KillAll() {
  for (uint32_t slot : _store->Roots) _store->Slots[slot].IsAlive = false;
}

int Tweens::Count() const {
  return int(
      std::ranges::count_if(_store->Roots, [&](uint32_t slot) { return _store->Slots[slot].IsAlive; }));
}

int KillTweens(Object& target, bool complete) {
  Tweens::Store& store = Tweens::Store::Current();
  int killed = 0;
  for (size_t i = 0, count = store.Roots.size(); i < count; ++i) {
    const TweenState& state = store.Slots[store.Roots[i]];
    if (!state.IsAlive || !state.BelongsTo(target)) continue;
    store.Handle(state).Kill(complete);
    ++killed;
  }
  return killed;
}

// --- Handles ---

TweenState* Tween::Get() const {
  if (!_slot || !Loop::Instance()) return nullptr;
  TweenState& state = Tweens::Store::Current().Slots[_slot];
  return state.Generation == _generation && (state.IsAlive || state.Parent) ? &state : nullptr;
}

namespace {

template <class T>
void Set(TweenState* state, T TweenState::* field, T value) {
  if (state) state->*field = std::move(value);
}

}  // namespace

Tween& Tween::SetEase(engine::Ease ease, float overshoot) {
  Set(Get(), &TweenState::CustomEase, {});
  Set(Get(), &TweenState::Ease, ease);
  Set(Get(), &TweenState::Overshoot, overshoot);
  return *this;
}

Tween& Tween::SetEase(std::function<float(float)> ease) {
  Set(Get(), &TweenState::CustomEase, std::move(ease));
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  Set(Get(), &TweenState::Delay, double(seconds));
  return *this;
}

Tween& Tween::SetRepeats(int count, Repeat mode) {
  Set(Get(), &TweenState::Repeats, count);
  Set(Get(), &TweenState::RepeatMode, mode);
  return *this;
}

Tween& Tween::SetSpeed(float factor) {
  Set(Get(), &TweenState::Speed, std::max(double(factor), 0.0));
  return *this;
}

Tween& Tween::SetRelative() {
  Set(Get(), &TweenState::Relative, true);
  return *this;
}

Tween& Tween::SetOwner(Object& owner) {
  Set(Get(), &TweenState::Owner, std::optional(Ref<Object>(owner)));
  return *this;
}

Tween& Tween::OnStart(std::function<void()> run) {
  Set(Get(), &TweenState::OnStart, std::move(run));
  return *this;
}
Tween& Tween::OnUpdate(std::function<void()> run) {
  Set(Get(), &TweenState::OnUpdate, std::move(run));
  return *this;
}
Tween& Tween::OnRepeat(std::function<void()> run) {
  Set(Get(), &TweenState::OnRepeat, std::move(run));
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> run) {
  Set(Get(), &TweenState::OnComplete, std::move(run));
  return *this;
}
Tween& Tween::OnKill(std::function<void()> run) {
  Set(Get(), &TweenState::OnKill, std::move(run));
  return *this;
}

bool Tween::IsAlive() const {
  const TweenState* state = Get();
  if (!state || state->IsOwnerGone() || state->CurrentTime >= state->TotalDuration()) return false;
  while (state->Parent) state = state->Parent;
  return state->IsAlive;
}

void Tween::GoTo(float seconds) {
  TweenState* state = Get();
  if (!state || state->Parent) return;
  state->ElapsedTime = state->Delay + RoundingMargin + std::max(seconds, 0.0f);
  Tweens::Store::Current().SeekTo(*state, std::max(seconds, 0.0f));
}

void Tween::Complete() {
  TweenState* state = Get();
  if (state && !state->Parent && std::isfinite(state->TotalDuration()))
    Tweens::Store::Current().SeekTo(*state, state->TotalDuration());
}

void Tween::Kill(bool complete) {
  if (complete) Complete();
  TweenState* state = Get();
  // If one of the tween's own callbacks calls Kill(true), Complete only schedules the jump to the end. Don't
  // end the tween here: the jump will do that.
  if (state && !state->Parent && !(complete && state->PendingSeek)) Tweens::Store::Current().End(*state);
}

float Tween::Duration() const {
  const TweenState* state = Get();
  return state ? float(state->Duration) : 0;
}

// --- Sequences ---

Sequence::Sequence()
    : Tween(Tweens::Store::Current().Handle(Tweens::Store::Current().Make(Kind::Sequence, 0, nullptr))) {}

Sequence& Sequence::InsertAt(double start, Tween tween) {
  TweenState *own = Get(), *child = tween.Get();
  if (!own || !child || own == child) return *this;
  const auto canBeCombined = [](const TweenState& state) { return state.CurrentTime < 0 && !state.Parent; };
  if (!canBeCombined(*own) || !canBeCombined(*child)) {
    ReportFailure("Sequence", "a tween that has started or belongs to a sequence can no longer be combined");
    return *this;
  }
  if (child->Repeats < 0) {
    ReportFailure("Sequence", "an endless tween cannot be part of a sequence");
    child->Repeats = 1;
  }
  Tweens::Store::Current().MoveToSequence(*child, *own);
  child->Speed = std::max(child->Speed, 1e-3);  // a speed of 0 would make the sequence endless
  child->StartInParent = std::max(start, 0.0);
  own->LastChildStart = child->StartInParent;
  const auto position =
      std::ranges::upper_bound(own->Children, child->StartInParent, {}, &TweenState::StartInParent);
  own->Children.insert(position, child);
  own->Duration =
      std::max(own->Duration, child->StartInParent + (child->Delay + child->TotalDuration()) / child->Speed);
  return *this;
}

Sequence& Sequence::Append(Tween tween) { return InsertAt(Get() ? Get()->Duration : 0, tween); }
Sequence& Sequence::Join(Tween tween) { return InsertAt(Get() ? Get()->LastChildStart : 0, tween); }
Sequence& Sequence::Insert(float seconds, Tween tween) { return InsertAt(seconds, tween); }

Sequence& Sequence::AppendInterval(float seconds) {
  TweenState* own = Get();
  if (own && own->CurrentTime < 0)
    own->LastChildStart = std::exchange(own->Duration, own->Duration + double(seconds));
  return *this;
}

Sequence& Sequence::AppendCallback(std::function<void()> run) {
  return InsertCallback(Duration(), std::move(run));
}

Sequence& Sequence::InsertCallback(float seconds, std::function<void()> run) {
  Tweens::Store& store = Tweens::Store::Current();
  TweenState& call = store.Make(Kind::Call, 0, nullptr);
  call.OnComplete = std::move(run);
  return InsertAt(seconds, store.Handle(call));
}

}  // namespace engine
