// Plays clips on the parts of a piece or a character.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/clip.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/signal.h"

namespace engine {

class Sprite;

// In templates: "animator": { "Clips": "Items/watermelon" }. Each time its node is switched on it begins with
// the start state of its clips, or with the one that was asked for meanwhile. Its parts are set after
// routines and tweens. A new state first puts back what the last one has moved.
class Animator : public Component {
 public:
  const ClipSet* Clips = nullptr;
  // Time runs that much faster; may be changed at any time. 0 stands still.
  float Speed = 1;

  // Each event of a clip, exactly once and in order of time, also after a long frame. One that names an
  // action ("Jelly.DisplayAtFront") has called it before.
  Signal<const Clip::Event&> Happened;
  // A state was played to its end, or came round.
  Signal<const Clip&> Completed;

  // Plays a state from a fraction of its length on: 0 is its start, 1 its end. Shows at once, goes on in the
  // next frame. Events that lie before don't happen.
  void Play(std::string_view state, float from = 0);
  // Stands still where it is.
  void Stop() { _playing = false; }
  // Whether a state is being played; false once one without a successor has ended.
  bool Playing() const { return _playing; }
  // The state that it is in, also after its end.
  bool In(std::string_view state) const { return _state && _state->Name == state; }

  // The parameters that the rules of the clips go by. All are 0 when the node is switched on.
  void Set(std::string_view parameter, int value);
  int Get(std::string_view parameter) const;
  // A trigger waits for a rule that uses it up, or until it is set to 0.
  void Trigger(std::string_view name) { Set(name, 1); }

  // The part of that name, to ask for its place; may be none.
  const Node* Point(std::string_view name) const { return Host().FindDeep(name); }

  void Describe(Fields& fields) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  // A part with the values that it has when nothing moves it. Clips move it away from there.
  struct Part {
    Link<Node> Moved;
    Link<Sprite> Shown;
    Vec3 At, Turn, Scale;
    engine::Color Color;
    engine::Picture Picture;
    bool Active;
  };

  void Begin(const Clip& clip, float from);
  void FollowRules();
  bool TellEvents(double until);
  bool End();
  void Pose();
  void Rest();
  void Put(const Clip::Track& track, const glm::vec4& value, const Picture& picture);

  std::vector<Part> _parts;
  std::map<std::string, int, std::less<>> _parameters;
  const Clip* _state = nullptr;  // what it shows, also after its end
  bool _playing = false;
  double _time = 0;
  size_t _event = 0;    // the next one
  uint64_t _since = 0;  // the frame in which the state began
  uint64_t _turn = 0;   // grows with each state that begins
  std::string _wanted;  // asked for while switched off
  float _wantedFrom = 0;
};

}  // namespace engine
