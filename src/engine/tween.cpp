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

// Times that differ by less than this count as equal.
constexpr double Tiny = 1e-7;
// Number of seconds by which tweens run ahead of time. Without it, rounding errors could delay their end by a
// frame.
constexpr double Lead = 1e-5;

double Snapped(const TweenState& s, double t) {
  const double run = s.Duration > 0 ? std::max(0.0, std::round(t / s.Duration)) : 0;
  const double edge = run * s.Duration;
  return std::abs(t - edge) < Tiny ? edge : t;
}

// Converts a time of a sequence into a time of one of its tweens.
double ToChild(const TweenState& child, double t) {
  return Snapped(child, (t - child.Start) * child.Speed - child.Delay);
}

// Returns the next time, from `at` on, at which a run starts or ends.
double NextRunEnd(const TweenState& s, double at, bool forward) {
  constexpr double never = std::numeric_limits<double>::infinity();
  const double total = s.Total();
  if (forward)
    return at < 0 ? 0 : at >= total ? never : (std::floor(at / s.Duration + Tiny) + 1) * s.Duration;
  return at > total ? total : at <= 0 ? -never : (std::ceil(at / s.Duration - Tiny) - 1) * s.Duration;
}

// Returns the index of the run at a time. At the border between two runs, returns the one that the tween is
// coming from.
int RunAt(const TweenState& s, double t, bool forward) {
  if (s.Duration <= 0) return 0;
  const double run = forward ? std::ceil(t / s.Duration - Tiny) - 1 : std::floor(t / s.Duration + Tiny);
  return int(std::clamp(run, 0.0, s.Repeats < 0 ? 1e9 : std::max(s.Repeats - 1, 0)));
}

// Returns the time within a run. In runs that go backwards, it decreases.
double WithinRun(const TweenState& s, double t, int run) {
  const double local = t - run * s.Duration;
  return s.How == Repeat::BackAndForth && run % 2 ? s.Duration - local : local;
}

bool Straight(const TweenState& s) { return s.Ease == Ease::Linear && !s.OwnEase; }

double FirstEvent(const TweenState& sequence, double from, double to);

// Returns the first time between `from` and `to` at which a tween starts or ends, or a callback is due; `to`
// if there is none.
double FirstEventOf(const TweenState& s, double from, double to) {
  const bool forward = to > from;
  auto between = [&](double t) { return forward ? from < t && t < to : to < t && t < from; };
  if (s.What == Kind::Call) return between(0) ? 0 : to;
  const double edge = NextRunEnd(s, from, forward);
  if (between(edge)) to = edge;
  if (s.What != Kind::Sequence || !Straight(s)) return to;
  const int run = RunAt(s, to, forward);
  const double innerFrom = WithinRun(s, from, run), innerTo = WithinRun(s, to, run);
  const double inner = FirstEvent(s, innerFrom, innerTo);
  if (inner == innerTo) return to;
  return forward ? from + std::abs(inner - innerFrom) : from - std::abs(inner - innerFrom);
}

double FirstEvent(const TweenState& sequence, double from, double to) {
  for (const TweenState* child : sequence.Children) {
    const double end = ToChild(*child, to);
    const double event = FirstEventOf(*child, ToChild(*child, from), end);
    if (event != end) to = child->Start + (event + child->Delay) / child->Speed;
  }
  return to;
}

// Moves a tween, and all tweens inside it, to another time. Each tween stores its current time, so this can
// stop at any callback that kills the tween.
class Pass {
 public:
  Pass(const TweenState& root, bool quiet) : _root(root), _quiet(quiet) {}

  void Sweep(TweenState& s, double to) {
    if (s.What == Kind::Call) {
      const double from = std::exchange(s.At, to);
      if (to > from ? from < 0 && to >= 0 : from > 0 && to <= 0) Call(s, s.OnComplete);
      return;
    }
    const bool aside = (s.At < 0 && to < 0) || std::min(s.At, to) > s.Total();
    if (aside) s.At = to;
    while (s.At != to && _root.Alive && !s.Lost()) {
      const bool forward = to > s.At;
      // Outside its runs, a tween has nothing to do, so time jumps to the start or end of the nearest run.
      const double from = s.Duration > 0 ? std::clamp(s.At, 0.0, s.Total()) : s.At;
      const double edge = NextRunEnd(s, from, forward);
      const bool ends = forward ? edge <= to : edge >= to;
      Leg(s, ends ? edge : to, forward, ends);
    }
  }

 private:
  // Moves within one run, at most to its end.
  void Leg(TweenState& s, double to, bool forward, bool ends) {
    s.At = to;
    const int run = RunAt(s, to, forward);
    if (run != s.Run) EnterRun(s, run, forward);
    const double total = s.Total(), local = WithinRun(s, to, run);
    const bool within = to >= 0 && to <= total;
    if (within && !std::exchange(s.Begun, true)) Begin(s);
    if (s.What == Kind::Sequence) Play(s, within ? Bent(s, local) : local);
    if (!within) return;
    if (s.Movement && !s.Lost()) Place(s, local, run);
    Call(s, s.OnUpdate);
    if (!forward || !ends || (to == 0 && total > 0)) return;
    Call(s, s.OnRepeat);
    if (to == total) Call(s, s.OnComplete);
  }

  void Begin(TweenState& s) {
    if (s.Movement) s.Movement->Begin(s.Relative);
    Call(s, s.OnStart);
  }

  // When a new run of a sequence starts, all its tweens are first reset without callbacks: to their start, or
  // to their end if time runs backwards.
  void EnterRun(TweenState& s, int run, bool forward) {
    s.Run = run;
    if (s.What == Kind::Sequence && s.How != Repeat::BackAndForth)
      Pass(_root, true).Play(s, forward ? -1 : s.Duration + 1);
  }

  static double Bent(const TweenState& s, double local) {
    if (Straight(s) || s.Duration <= 0) return local;
    return s.Duration * std::clamp(double(s.Eased(float(local / s.Duration))), 0.0, 1.0);
  }

  static void Place(TweenState& s, double local, int run) {
    const float fraction = s.Duration > 0 ? float(std::clamp(local / s.Duration, 0.0, 1.0)) : 1.0f;
    s.Movement->Place(s.Eased(fraction) + (s.How == Repeat::Incremental ? float(run) : 0));
  }

  // Moves the timeline of a sequence to another time, and stops at each event on the way.
  void Play(TweenState& s, double to) {
    while (s.Inner != to) {
      const bool forward = to > s.Inner;
      s.Inner = _quiet ? to : FirstEvent(s, s.Inner, to);
      for (size_t i = 0; i < s.Children.size(); ++i) {
        TweenState& child = *s.Children[forward ? i : s.Children.size() - 1 - i];
        Sweep(child, ToChild(child, s.Inner));
        if (!_root.Alive) return;
      }
    }
  }

  // A callback may replace itself while it runs, so it is kept in a local variable.
  void Call(const TweenState& s, std::function<void()>& callback) {
    if (!callback || _quiet || !_root.Alive || s.Lost()) return;
    std::function<void()> run = std::exchange(callback, nullptr);
    Guarded("Tween", s.Whose() ? s.Whose() : _root.Whose(), run);
    if (!callback) callback = std::move(run);
  }

  const TweenState& _root;
  bool _quiet;
};

}  // namespace

Tweens::Store& Tweens::Store::Current() { return *Loop::Instance()->Tweens()._store; }

TweenState& Tweens::Store::Make(Kind what, double duration, Object* moved) {
  if (Free.empty()) {
    Free.push_back(uint32_t(Slots.size()));
    Slots.emplace_back().Slot = Free.back();
  }
  TweenState& state = Slots[Free.back()];
  Free.pop_back();
  state.What = what;
  state.Alive = true;
  state.Duration = std::max(duration, 0.0);
  state.Clock = Lead;
  state.Born = Loop::Instance()->FrameNumber();
  if (moved) state.Moved = moved;
  if (what == Kind::Sequence) state.Ease = Ease::Linear;
  Roots.push_back(state.Slot);
  return state;
}

Tween Tweens::Store::Handle(const TweenState& state) const { return Tween(state.Slot, state.Generation); }

void Tweens::Store::Go(TweenState& root, double to) {
  root.Jump = to;
  if (std::exchange(root.Inside, true))
    return;  // an outer call is already running the loop below, which does this jump
  const bool clean = Guarded("Tween", root.Whose(), [&] {
    while (root.Alive && root.Jump) {
      const double next = *std::exchange(root.Jump, std::nullopt);
      Pass(root, false).Sweep(root, Snapped(root, next));
    }
  });
  root.Inside = false;
  if (root.At >= root.Total() || !clean) End(root);
}

void Tweens::Store::End(TweenState& root) {
  if (std::exchange(root.Alive, false) && root.OnKill && !root.Lost())
    Guarded("Tween", root.Whose(), root.OnKill);
}

void Tweens::Store::Clean() {
  std::erase_if(Roots, [&](uint32_t slot) {
    if (slot && Slots[slot].Alive) return false;
    if (slot) Release(Slots[slot]);
    return true;
  });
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
  Free.push_back(slot);
}

namespace {

// Whether a tween is paused because it repeats for ever behind a dialog.
bool Waits(const TweenState& state) {
  if (state.Repeats >= 0 || !state.Moved || Backdrop::Dark().Free()) return false;
  const Object* moved = state.Moved->Get();
  if (const auto* component = dynamic_cast<const Component*>(moved)) moved = &component->Host();
  const auto* node = dynamic_cast<const Node*>(moved);
  return node && Backdrop::Waits(*node);
}

}  // namespace

Tweens::Tweens() : _store(std::make_unique<Store>()) {}
Tweens::~Tweens() = default;

void Tweens::Step(float seconds) {
  const uint64_t frame = Loop::Instance()->FrameNumber();
  const size_t count = _store->Roots.size();
  for (size_t i = 0; i < count; ++i) {
    TweenState& state = _store->Slots[_store->Roots[i]];
    if (!state.Alive || !state.Playing || state.Born == frame || Waits(state)) continue;
    state.Clock += double(seconds) * state.Speed;
    if (state.Lost())
      state.Alive = false;
    else if (state.Clock >= state.Delay)
      _store->Go(state, state.Clock - state.Delay);
  }
  _store->Clean();
}

void Tweens::KillAll() {
  for (uint32_t slot : _store->Roots) _store->Slots[slot].Alive = false;
}

int Tweens::Count() const {
  return int(std::ranges::count_if(_store->Roots, [&](uint32_t slot) { return _store->Slots[slot].Alive; }));
}

int KillTweens(Object& target, bool complete) {
  Tweens::Store& store = Tweens::Store::Current();
  int killed = 0;
  for (size_t i = 0, count = store.Roots.size(); i < count; ++i) {
    const TweenState& state = store.Slots[store.Roots[i]];
    if (!state.Alive ||
        !((state.Moved && *state.Moved == &target) || (state.Owner && *state.Owner == &target)))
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
  return state.Generation == _generation && (state.Alive || state.Parent) ? &state : nullptr;
}

namespace {

template <class T>
void Set(TweenState* state, T TweenState::* field, T value) {
  if (state) state->*field = std::move(value);
}

}  // namespace

Tween& Tween::SetEase(engine::Ease ease, float overshoot) {
  Set(Get(), &TweenState::OwnEase, {});
  Set(Get(), &TweenState::Ease, ease);
  Set(Get(), &TweenState::Overshoot, overshoot);
  return *this;
}

Tween& Tween::SetEase(std::function<float(float)> ease) {
  Set(Get(), &TweenState::OwnEase, std::move(ease));
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  Set(Get(), &TweenState::Delay, double(seconds));
  return *this;
}

Tween& Tween::SetRepeats(int count, Repeat how) {
  Set(Get(), &TweenState::Repeats, count);
  Set(Get(), &TweenState::How, how);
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

Tween& Tween::SetTarget(Object& target) {
  Set(Get(), &TweenState::Owner, std::optional(Ref<Object>(target)));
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

bool Tween::Alive() const {
  const TweenState* state = Get();
  if (!state || state->Lost() || state->At >= state->Total()) return false;
  while (state->Parent) state = state->Parent;
  return state->Alive;
}

bool Tween::Playing() const {
  if (!Alive()) return false;
  const TweenState* state = Get();
  while (state->Parent) state = state->Parent;
  return state->Playing;
}

void Tween::Pause() { Set(Get(), &TweenState::Playing, false); }
void Tween::Play() { Set(Get(), &TweenState::Playing, true); }

void Tween::GoTo(float seconds) {
  TweenState* state = Get();
  if (!state || state->Parent) return;
  state->Clock = state->Delay + Lead + std::max(seconds, 0.0f);
  Tweens::Store::Current().Go(*state, std::max(seconds, 0.0f));
}

void Tween::Complete() {
  TweenState* state = Get();
  if (state && !state->Parent && std::isfinite(state->Total()))
    Tweens::Store::Current().Go(*state, state->Total());
}

void Tween::Kill(bool complete) {
  if (complete) Complete();
  TweenState* state = Get();
  // If one of the tween's own callbacks calls this, the jump to the end is still pending, and will end the
  // tween.
  if (state && !state->Parent && !(complete && state->Jump)) Tweens::Store::Current().End(*state);
}

float Tween::Duration() const {
  const TweenState* state = Get();
  return state ? float(state->Duration) : 0;
}

// --- Sequences ---

Sequence::Sequence()
    : Tween(Tweens::Store::Current().Handle(Tweens::Store::Current().Make(Kind::Sequence, 0, nullptr))) {}

Sequence& Sequence::Put(double start, Tween tween) {
  TweenState *own = Get(), *child = tween.Get();
  if (!own || !child || own == child) return *this;
  if (own->At >= 0 || own->Parent || child->At >= 0 || child->Parent) {
    ReportFailure("Sequence", "a tween that has started or belongs to a sequence can no longer be combined");
    return *this;
  }
  if (child->Repeats < 0) {
    ReportFailure("Sequence", "an endless tween cannot be part of a sequence");
    child->Repeats = 1;
  }
  std::vector<uint32_t>& roots = Tweens::Store::Current().Roots;
  *std::find(roots.rbegin(), roots.rend(), child->Slot) = 0;
  child->Alive = false;  // from now on, the sequence runs it
  child->Parent = own;
  child->Speed = std::max(child->Speed, 1e-3);
  child->Start = own->LastStart = std::max(start, 0.0);
  const auto place = std::ranges::upper_bound(own->Children, child->Start, {}, &TweenState::Start);
  own->Children.insert(place, child);
  own->Duration = std::max(own->Duration, child->Start + (child->Delay + child->Total()) / child->Speed);
  return *this;
}

Sequence& Sequence::Append(Tween tween) { return Put(Get() ? Get()->Duration : 0, tween); }
Sequence& Sequence::Join(Tween tween) { return Put(Get() ? Get()->LastStart : 0, tween); }
Sequence& Sequence::Insert(float seconds, Tween tween) { return Put(seconds, tween); }

Sequence& Sequence::AppendInterval(float seconds) {
  TweenState* own = Get();
  if (own && own->At < 0) own->LastStart = std::exchange(own->Duration, own->Duration + double(seconds));
  return *this;
}

Sequence& Sequence::AppendCallback(std::function<void()> run) {
  return InsertCallback(Duration(), std::move(run));
}

Sequence& Sequence::InsertCallback(float seconds, std::function<void()> run) {
  Tweens::Store& store = Tweens::Store::Current();
  TweenState& call = store.Make(Kind::Call, 0, nullptr);
  call.OnComplete = std::move(run);
  return Put(seconds, store.Handle(call));
}

}  // namespace engine
