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

// Plays the states of a ClipSet. When the node is activated, plays the start state, or the state that was
// requested while the node was inactive. A new state first resets everything that the previous one has
// changed. In templates:
//   "animator": { "Clips": "Items/watermelon" }
class Animator : public Component {
 public:
  // Must be set before OnCreated, usually by the template.
  const ClipSet* Clips = nullptr;
  // Speed factor of the playback, which may be changed at any time. 0 pauses it.
  float Speed = 1;

  // Raised when the playback reaches an event of a clip. If several events are due in a frame, each is raised
  // once, in chronological order. If the event names an action ("Jelly.DisplayAtFront"), the action has
  // already been called.
  Signal<const Clip::Event&> EventRaised;
  // Raised each time a state reaches its end; for a looping state, at the end of each run.
  Signal<const Clip&> Completed;

  // Plays a state, starting at a fraction of its length: 0 is its start, 1 its end. The pose changes at once,
  // and starts to move in the next frame. Events before the starting point are skipped.
  void Play(std::string_view state, float startFraction = 0);
  // Stops at the current pose.
  void Stop() { _playing = false; }
  // Whether a state is playing; false once a state without a successor has ended.
  bool IsPlaying() const { return _playing; }
  // Whether `state` is the current state. A state stays current after it has ended.
  bool IsInState(std::string_view state) const { return _state && _state->Name == state; }

  // Write and read an integer parameter. The rules of the clip set check these parameters to choose the next
  // state. Deactivating the node resets all of them to 0.
  void Set(std::string_view parameter, int value);
  int Get(std::string_view parameter) const;
  // Sets a trigger. It stays set until a rule uses it or the node is deactivated.
  void Trigger(std::string_view name) { Set(name, 1); }

  void Describe(Fields& fields) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  // A part and its values at rest, which are restored when the state changes.
  struct Part {
    Link<Node> TargetNode;
    Link<Sprite> TargetSprite;
    Vec3 RestPosition, RestRotation, RestScale;
    Color RestColor;
    Picture RestPicture;
    bool IsActiveAtRest;
  };

  void Begin(const Clip& clip, float startFraction);
  void ApplyRules();
  bool AdvanceTo(double time);
  bool FinishState();
  void ApplyPose();
  void ResetPose();
  void ApplyValue(const Clip::Track& track, const glm::vec4& value, const Picture& picture);

  std::vector<Part> _parts;
  std::map<std::string, int, std::less<>> _parameters;
  const Clip* _state = nullptr;  // the current state, even after it has ended
  bool _playing = false;
  double _time = 0;
  size_t _nextEvent = 0;  // index in the events of the state
  uint64_t _startFrame = 0;
  uint64_t _playCount = 0;      // number of states begun so far
  std::string _requestedState;  // state that was requested while the node was inactive
  float _requestedStartFraction = 0;
};

}  // namespace engine
