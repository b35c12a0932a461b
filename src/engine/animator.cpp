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

}  // namespace

void Animator::Describe(Fields& fields) {
  fields("Clips", Clips);
  fields("Speed", Speed);
}

void Animator::OnCreated() {
  if (!Clips) return;
  for (const std::string& path : Clips->Parts) {
    Node* node = Host().Find(path);
    if (!node) ReportFailure("Animator", "\"" + Host().Name + "\" has no part \"" + path + "\"");
    Part& part = _parts.emplace_back();
    if (!node) continue;
    part = {*node, node->Get<Sprite>(), node->Position(), node->Rotation(), node->Scale(), {},
            {},    node->ActiveSelf()};
    if (part.TargetSprite) part.Color = part.TargetSprite->Color, part.Picture = part.TargetSprite->Picture;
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
  while (start > 0 && _nextEvent < clip.Events.size() && clip.Events[_nextEvent].Time <= _time) ++_nextEvent;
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

void Animator::ApplyRules() {
  if (!Clips) return;
  for (const ClipSet::Rule& rule : Clips->Rules) {
    const bool isMet = std::ranges::all_of(
        rule.When, [&](auto& condition) { return Get(condition.first) == condition.second; });
    if (!isMet || (!rule.In.empty() && !IsInState(rule.In)) || (!rule.Trigger && IsInState(rule.Play)))
      continue;
    if (rule.Trigger) _parameters[rule.When[0].first] = 0;
    return Begin(*Clips->State(rule.Play), 0);
  }
}

void Animator::OnLateFrame() {
  if (!_playing || Speed <= 0 || _startFrame == Loop::Instance()->FrameNumber()) return;
  if (_state->Loops && _state->Events.empty() && Backdrop::IsPaused(Host())) return;
  // Time left over at the end of a state counts towards the next one.
  double left = double(StepSeconds) * double(Speed);
  for (;;) {
    const double end = _state->Length, to = std::min(_time + left, end);
    left -= to - _time;
    if (!RaiseEvents(to)) return;
    if (to < end) return ApplyPose();
    if (!FinishState()) return;
  }
}

// Moves the playback to the time `until` and raises the events on the way. Returns false if a handler has
// started another state or stopped the animator.
bool Animator::RaiseEvents(double until) {
  const uint64_t playCount = _playCount;
  while (_nextEvent < _state->Events.size() && _state->Events[_nextEvent].Time <= until) {
    const Clip::Event& event = _state->Events[_nextEvent++];
    _time = event.Time;
    ApplyPose();
    if (event.Name.find('.') != std::string::npos) {
      const Action action = FindAction(Host(), event.Name);
      if (!action) ReportFailure("Animator", "\"" + Host().Name + "\" cannot find the action " + event.Name);
      RunGuarded("Animator", *this, action);
    }
    if (playCount == _playCount && _playing) EventRaised(event);
    if (playCount != _playCount || !_playing) return false;
  }
  _time = until;
  return true;
}

// Called at the end of a state. Repeats it, starts its successor, or stops.
bool Animator::FinishState() {
  const Clip& ended = *_state;
  const uint64_t playCount = _playCount;
  ApplyPose();
  _playing = ended.Loops || !ended.Then.empty();
  Completed(ended);
  if (playCount != _playCount || !_playing) return false;
  if (ended.Loops)
    _time = 0, _nextEvent = 0;
  else
    Begin(*Clips->State(ended.Then), 0);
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
    const engine::Color color = part.Color;
    glm::vec4 restValue{0, 0, 0, 0};
    if (track.TargetProperty == Clip::Property::Scale || track.TargetProperty == Clip::Property::Alpha)
      restValue = {1, 1, 1, 1};
    if (track.TargetProperty == Clip::Property::Color) restValue = {color.R, color.G, color.B, color.A};
    if (track.TargetProperty == Clip::Property::Active) restValue.x = part.Active;
    ApplyValue(track, restValue, part.Picture);
  }
}

void Animator::ApplyValue(const Clip::Track& track, const glm::vec4& value, const Picture& picture) {
  const Part& part = _parts[size_t(track.PartIndex)];
  Node* node = part.TargetNode.Get();
  if (!node) return;
  switch (track.TargetProperty) {
    case Clip::Property::At:
      return node->SetPosition(part.At + Vec3(value));
    case Clip::Property::Turn:
      return node->SetRotation(part.Turn + Vec3(value));
    case Clip::Property::Scale:
      return node->SetScale(part.Scale * Vec3(value.x, value.y, 1));
    case Clip::Property::Active:
      return node->SetActive(value.x > 0.5f);
    default:
      break;
  }
  Sprite* sprite = part.TargetSprite.Get();
  if (!sprite) return;
  if (track.TargetProperty == Clip::Property::Picture) sprite->Picture = picture;
  if (track.TargetProperty == Clip::Property::Alpha) sprite->Color.A = part.Color.A * value.x;
  if (track.TargetProperty == Clip::Property::Color) sprite->Color = {value.x, value.y, value.z, value.w};
}

}  // namespace engine
