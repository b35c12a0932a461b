#include "engine/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/backdrop.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/sprite.h"

namespace engine {
namespace {

const Register<Animator> registered{"animator"};

// Head start of each state, in seconds. Without it, rounding errors could delay the state's events by a
// frame.
constexpr double RoundingMargin = 1e-5;

// Calls the action that an event names ("Jelly.DisplayAtFront"). Names without a dot aren't actions.
void CallAction(Animator& animator, const std::string& eventName) {
  if (eventName.find('.') == std::string::npos) return;
  if (const Action action = FindAction(animator.Host(), eventName))
    RunGuarded("Animator", animator, action);
  else
    ReportFailure("Animator", "\"" + animator.Host().Name + "\" cannot find the action " + eventName);
}

}  // namespace

void Animator::Describe(Fields& fields) {
  fields("Clips", Clips);
  fields("Speed", Speed);
}

void Animator::OnCreated() {
  if (!Clips) return;
  for (const std::string& path : Clips->Parts) {
    Part& part = _parts.emplace_back();  // also for a missing node: tracks refer to parts by index
    Node* node = Host().Find(path);
    if (!node) {
      ReportFailure("Animator", "\"" + Host().Name + "\" has no part \"" + path + "\"");
      continue;
    }
    part.TargetNode = node;
    part.RestPosition = node->Position();
    part.RestRotation = node->Rotation();
    part.RestScale = node->Scale();
    part.IsActiveAtRest = node->ActiveSelf();
    Sprite* sprite = node->Get<Sprite>();
    if (!sprite) continue;
    part.TargetSprite = sprite;
    part.RestColor = sprite->Color;
    part.RestPicture = sprite->Picture;
  }
}

void Animator::OnEnabled() {
  if (!Clips) return;
  const std::string start = _requestedState.empty() ? Clips->Start : std::exchange(_requestedState, {});
  if (const Clip* clip = Clips->State(start)) return Begin(*clip, _requestedStartFraction);
  ResetPose();
  _state = nullptr;
}

void Animator::OnDisabled() {
  _playing = false;
  _requestedStartFraction = 0;
  _parameters.clear();
}

void Animator::Play(std::string_view state, float startFraction) {
  const Clip* clip = Clips ? Clips->State(state) : nullptr;
  if (!clip)
    return ReportFailure("Animator", "\"" + Host().Name + "\" has no state \"" + std::string(state) + "\"");
  if (IsLive()) return Begin(*clip, startFraction);
  _requestedState = state;
  _requestedStartFraction = startFraction;
}

void Animator::Begin(const Clip& clip, float startFraction) {
  ResetPose();
  const double start = clip.Loops ? startFraction - std::floor(startFraction) : std::min(startFraction, 1.0f);
  _state = &clip;
  _playing = true;
  _time = std::min(start * clip.Length + RoundingMargin, double(clip.Length));
  _nextEvent = 0;
  if (start > 0)  // otherwise, events at the very start are still to be raised
    while (_nextEvent < clip.Events.size() && clip.Events[_nextEvent].Time <= _time) ++_nextEvent;
  _startFrame = Loop::Instance()->FrameNumber();
  ++_playCount;
  ApplyPose();
}

void Animator::Set(std::string_view parameter, int value) {
  _parameters.insert_or_assign(std::string(parameter), value);
  if (IsLive()) ApplyRules();
}

int Animator::Get(std::string_view parameter) const {
  const auto found = _parameters.find(parameter);
  return found == _parameters.end() ? 0 : found->second;
}

// Plays the state of the first rule that applies. Each rule has a condition and names an existing state,
// because ClipSet::FromText rejects all others.
void Animator::ApplyRules() {
  if (!Clips) return;
  const auto applies = [this](const ClipSet::Rule& rule) {
    if (!rule.In.empty() && !IsInState(rule.In)) return false;
    if (!rule.Trigger && IsInState(rule.Play)) return false;  // only a trigger restarts the current state
    return std::ranges::all_of(
        rule.When, [this](const auto& condition) { return Get(condition.first) == condition.second; });
  };
  const auto rule = std::ranges::find_if(Clips->Rules, applies);
  if (rule == Clips->Rules.end()) return;
  if (rule->Trigger) _parameters[rule->When.front().first] = 0;
  Begin(*Clips->State(rule->Play), 0);
}

void Animator::OnLateFrame() {
  if (!_playing || Speed <= 0 || _startFrame == Loop::Instance()->FrameNumber()) return;
  // Behind a dialog, endless decoration stands still. Clips with events are more than decoration.
  const bool isEndlessDecoration = _state->Loops && _state->Events.empty();
  if (isEndlessDecoration && Backdrop::IsPaused(Host())) return;
  // Time left over at the end of a state counts towards the next one.
  double secondsLeft = double(StepSeconds) * double(Speed);
  for (;;) {
    const double end = _state->Length;
    const double target = std::min(_time + secondsLeft, end);
    secondsLeft -= target - _time;
    if (!AdvanceTo(target)) return;
    if (target < end) return ApplyPose();
    if (!FinishState()) return;
  }
}

// Moves the playback to a later time in the current state, and raises the events on the way. Returns false if
// a handler has started another state or stopped the animator.
bool Animator::AdvanceTo(double time) {
  const uint64_t playCount = _playCount;
  const auto wasInterrupted = [&] { return playCount != _playCount || !_playing; };
  while (_nextEvent < _state->Events.size() && _state->Events[_nextEvent].Time <= time) {
    const Clip::Event& event = _state->Events[_nextEvent++];
    _time = event.Time;
    ApplyPose();
    CallAction(*this, event.Name);
    if (!wasInterrupted()) EventRaised(event);
    if (wasInterrupted()) return false;
  }
  _time = time;
  return true;
}

// Called at the end of a state. Repeats it, starts its successor, or stops. Returns whether the playback
// continues in this frame: not if it has stopped or a handler has started another state.
bool Animator::FinishState() {
  const Clip& ended = *_state;
  const uint64_t playCount = _playCount;
  ApplyPose();
  _playing = ended.Loops || !ended.Then.empty();
  Completed(ended);
  if (playCount != _playCount || !_playing) return false;
  if (ended.Loops) {
    _time = 0;
    _nextEvent = 0;
  } else {
    Begin(*Clips->State(ended.Then), 0);
  }
  return true;
}

void Animator::ApplyPose() {
  const float time = float(_time);
  for (const Clip::Track& track : _state->Tracks)
    ApplyValue(track, track.ValueAt(time), track.KeyAt(time).Picture);
}

// Resets everything that the current state has changed.
void Animator::ResetPose() {
  if (!_state) return;
  for (const Clip::Track& track : _state->Tracks) {
    const Part& part = _parts[size_t(track.PartIndex)];
    const Color color = part.RestColor;
    glm::vec4 restValue{0, 0, 0, 0};
    if (track.TargetProperty == Clip::Property::Scale || track.TargetProperty == Clip::Property::Alpha)
      restValue = {1, 1, 1, 1};
    if (track.TargetProperty == Clip::Property::Color) restValue = {color.R, color.G, color.B, color.A};
    if (track.TargetProperty == Clip::Property::Active) restValue.x = part.IsActiveAtRest;
    ApplyValue(track, restValue, part.RestPicture);
  }
}

// Sets the property that a track animates. `value` is relative to the part at rest, except for colours and
// Active. `picture` is only used by tracks of pictures.
void Animator::ApplyValue(const Clip::Track& track, const glm::vec4& value, const Picture& picture) {
  const Part& part = _parts[size_t(track.PartIndex)];
  Node* node = part.TargetNode.Get();
  if (!node) return;
  Sprite* sprite = part.TargetSprite.Get();
  switch (track.TargetProperty) {
    case Clip::Property::At:
      return node->SetPosition(part.RestPosition + Vec3(value));
    case Clip::Property::Turn:
      return node->SetRotation(part.RestRotation + Vec3(value));
    case Clip::Property::Scale:
      return node->SetScale(part.RestScale * Vec3(value.x, value.y, 1));
    case Clip::Property::Active:
      return node->SetActive(value.x > 0.5f);
    case Clip::Property::Picture:
      if (sprite) sprite->Picture = picture;
      return;
    case Clip::Property::Alpha:
      if (sprite) sprite->Color.A = part.RestColor.A * value.x;
      return;
    case Clip::Property::Color:
      if (sprite) sprite->Color = {value.x, value.y, value.z, value.w};
  }
}

}  // namespace engine
