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

double SnapToRunEdge(const TweenState& s, double t) {
  const double run = s.Duration > 0 ? std::max(0.0, std::round(t / s.Duration)) : 0;
  const double edge = run * s.Duration;
  return std::abs(t - edge) < TimeTolerance ? edge : t;
}

// Converts a time on a sequence's timeline into the local time of one of its tweens.
double ToChildTime(const TweenState& child, double t) {
  return SnapToRunEdge(child, (t - child.StartInParent) * child.Speed - child.Delay);
}

// Returns the nearest time at which a run (one repetition of the tween) starts or ends: after `at`, or before
// it if `forward` is false.
double NextRunEdge(const TweenState& s, double at, bool forward) {
  constexpr double never = std::numeric_limits<double>::infinity();
  const double total = s.TotalDuration();
  if (forward)
    return at < 0 ? 0 : at >= total ? never : (std::floor(at / s.Duration + TimeTolerance) + 1) * s.Duration;
  return at > total ? total
         : at <= 0  ? -never
                    : (std::ceil(at / s.Duration - TimeTolerance) - 1) * s.Duration;
}

// Returns the index of the run (repetition of the tween) in progress at a given time. The boundary between
// two runs belongs to the one that the tween is leaving.
int RunAt(const TweenState& s, double t, bool forward) {
  if (s.Duration <= 0) return 0;
  const double run =
      forward ? std::ceil(t / s.Duration - TimeTolerance) - 1 : std::floor(t / s.Duration + TimeTolerance);
  return int(std::clamp(run, 0.0, s.Repeats < 0 ? 1e9 : std::max(s.Repeats - 1, 0)));
}

// Converts the time of a tween into the time within one of its runs (repetitions). In runs that go backwards,
// the result decreases.
double TimeWithinRun(const TweenState& s, double t, int run) {
  const double local = t - run * s.Duration;
  return s.RepeatMode == Repeat::BackAndForth && run % 2 ? s.Duration - local : local;
}

bool IsLinear(const TweenState& s) { return s.Ease == Ease::Linear && !s.CustomEase; }

double FirstChildEventTime(const TweenState& sequence, double from, double to);

// Returns the first time between `from` and `to` at which a tween starts or ends, or a callback is due; `to`
// if there is none.
double FirstEventTime(const TweenState& s, double from, double to) {
  const bool forward = to > from;
  auto between = [&](double t) { return forward ? from < t && t < to : to < t && t < from; };
  if (s.Type == Kind::Call) return between(0) ? 0 : to;
  const double edge = NextRunEdge(s, from, forward);
  if (between(edge)) to = edge;
  if (s.Type != Kind::Sequence || !IsLinear(s)) return to;
  const int run = RunAt(s, to, forward);
  const double innerFrom = TimeWithinRun(s, from, run), innerTo = TimeWithinRun(s, to, run);
  const double inner = FirstChildEventTime(s, innerFrom, innerTo);
  if (inner == innerTo) return to;
  return forward ? from + std::abs(inner - innerFrom) : from - std::abs(inner - innerFrom);
}

double FirstChildEventTime(const TweenState& sequence, double from, double to) {
  for (const TweenState* child : sequence.Children) {
    const double end = ToChildTime(*child, to);
    const double event = FirstEventTime(*child, ToChildTime(*child, from), end);
    if (event != end) to = child->StartInParent + (event + child->Delay) / child->Speed;
  }
  return to;
}

// Moves a tween, and all tweens inside it, to another time, and calls the callbacks along the way. Stops if a
// callback kills the tween.
class Seeker {
 public:
  Seeker(const TweenState& root, bool isSilent) : _root(root), _isSilent(isSilent) {}

  void Seek(TweenState& s, double to) {
    if (s.Type == Kind::Call) {
      const double from = std::exchange(s.CurrentTime, to);
      if (to > from ? from < 0 && to >= 0 : from > 0 && to <= 0) Call(s, s.OnComplete);
      return;
    }
    const bool isOutside = (s.CurrentTime < 0 && to < 0) || std::min(s.CurrentTime, to) > s.TotalDuration();
    if (isOutside) s.CurrentTime = to;
    while (s.CurrentTime != to && _root.IsAlive && !s.IsOwnerGone()) {
      const bool forward = to > s.CurrentTime;
      // Skips the time before the tween starts and after it ends, because nothing moves then.
      const double from = s.Duration > 0 ? std::clamp(s.CurrentTime, 0.0, s.TotalDuration()) : s.CurrentTime;
      const double edge = NextRunEdge(s, from, forward);
      const bool ends = forward ? edge <= to : edge >= to;
      SeekWithinRun(s, ends ? edge : to, forward, ends);
    }
  }

 private:
  // Moves a tween within one of its runs (repetitions). `ends`: whether `to` is exactly the start or end of
  // the run.
  void SeekWithinRun(TweenState& s, double to, bool forward, bool ends) {
    s.CurrentTime = to;
    const int run = RunAt(s, to, forward);
    if (run != s.RunIndex) EnterRun(s, run, forward);
    const double total = s.TotalDuration(), local = TimeWithinRun(s, to, run);
    const bool within = to >= 0 && to <= total;
    if (within && !std::exchange(s.HasBegun, true)) Begin(s);
    if (s.Type == Kind::Sequence) SeekTimeline(s, within ? EasedTime(s, local) : local);
    if (!within) return;
    if (s.Movement && !s.IsOwnerGone()) Apply(s, local, run);
    Call(s, s.OnUpdate);
    if (!forward || !ends || (to == 0 && total > 0)) return;
    Call(s, s.OnRepeat);
    if (to == total) Call(s, s.OnComplete);
  }

  void Begin(TweenState& s) {
    if (s.Movement) s.Movement->Begin(s.Relative);
    Call(s, s.OnStart);
  }

  // Starts a new run of a tween. First resets the tweens of a sequence to their start, or to their end if
  // time runs backwards, without calling callbacks. Sequences that go back and forth aren't reset.
  void EnterRun(TweenState& s, int run, bool forward) {
    s.RunIndex = run;
    if (s.Type == Kind::Sequence && s.RepeatMode != Repeat::BackAndForth)
      Seeker(_root, true).SeekTimeline(s, forward ? -1 : s.Duration + 1);
  }

  static double EasedTime(const TweenState& s, double local) {
    if (IsLinear(s) || s.Duration <= 0) return local;
    return s.Duration * std::clamp(double(s.Eased(float(local / s.Duration))), 0.0, 1.0);
  }

  static void Apply(TweenState& s, double local, int run) {
    const float fraction = s.Duration > 0 ? float(std::clamp(local / s.Duration, 0.0, 1.0)) : 1.0f;
    s.Movement->Apply(s.Eased(fraction) + (s.RepeatMode == Repeat::Incremental ? float(run) : 0));
  }

  // Moves the timeline of a sequence to another time, and stops at each event along the way.
  void SeekTimeline(TweenState& s, double to) {
    while (s.TimelineTime != to) {
      const bool forward = to > s.TimelineTime;
      s.TimelineTime = _isSilent ? to : FirstChildEventTime(s, s.TimelineTime, to);
      for (size_t i = 0; i < s.Children.size(); ++i) {
        TweenState& child = *s.Children[forward ? i : s.Children.size() - 1 - i];
        Seek(child, ToChildTime(child, s.TimelineTime));
        if (!_root.IsAlive) return;
      }
    }
  }

  // Runs a callback. It may replace itself while it runs, so it is kept in a local variable.
  void Call(const TweenState& s, std::function<void()>& callback) {
    if (!callback || _isSilent || !_root.IsAlive || s.IsOwnerGone()) return;
    std::function<void()> run = std::exchange(callback, nullptr);
    RunGuarded("Tween", s.CallbackOwner() ? s.CallbackOwner() : _root.CallbackOwner(), run);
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
  for (size_t i = 0; i < Roots.size(); ++i)
    if (TweenState& state = Slots[Roots[i]]; Roots[i] && !state.IsAlive) {
      Roots[i] = 0;
      Release(state);
    }
  std::erase(Roots, 0);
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
    if (!state.IsAlive || !state.IsPlaying || state.CreatedFrame == frame || IsPaused(state)) continue;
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
    if (!state.IsAlive ||
        !((state.MovedObject && *state.MovedObject == &target) || (state.Owner && *state.Owner == &target)))
      continue;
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

bool Tween::IsPlaying() const {
  if (!IsAlive()) return false;
  const TweenState* state = Get();
  while (state->Parent) state = state->Parent;
  return state->IsPlaying;
}

void Tween::Pause() { Set(Get(), &TweenState::IsPlaying, false); }
void Tween::Play() { Set(Get(), &TweenState::IsPlaying, true); }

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
  if (own->CurrentTime >= 0 || own->Parent || child->CurrentTime >= 0 || child->Parent) {
    ReportFailure("Sequence", "a tween that has started or belongs to a sequence can no longer be combined");
    return *this;
  }
  if (child->Repeats < 0) {
    ReportFailure("Sequence", "an endless tween cannot be part of a sequence");
    child->Repeats = 1;
  }
  std::vector<uint32_t>& roots = Tweens::Store::Current().Roots;
  *std::find(roots.rbegin(), roots.rend(), child->Slot) = 0;
  child->IsAlive = false;  // from now on, the sequence runs it
  child->Parent = own;
  child->Speed = std::max(child->Speed, 1e-3);
  child->StartInParent = own->LastChildStart = std::max(start, 0.0);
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
