// Movements of the parts of a piece or a character, as assets/clips describes them.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/picture.h"

namespace engine {

// One named state: what its parts do over time, and what it tells on the way.
struct Clip {
  enum class Property : uint8_t { At, Turn, Scale, Alpha, Color, Picture, Active };
  // A value that is reached at a time. Numbers move there from the key before, by that ease.
  struct Key {
    float Time = 0;
    glm::vec4 Value{0, 0, 0, 0};
    engine::Picture Picture;
    engine::Ease Ease = engine::Ease::InOutSine;
  };
  struct Track {
    int Part = 0;  // in ClipSet::Parts
    Property What = Property::At;
    std::vector<Key> Keys;

    glm::vec4 At(float time) const;
    const Key& KeyAt(float time) const;
  };
  struct Event {
    float Time = 0;
    std::string Name, Value;
  };

  std::string Name;
  float Length = 0;  // seconds, more than 0
  bool Loops = false;
  std::string Then;  // the state that follows, or none
  std::vector<Track> Tracks;
  std::vector<Event> Events;  // in the order of their times
};

// All states of one kind of piece or character.
struct ClipSet {
  // Plays a state as soon as the parameters have these values.
  struct Rule {
    std::vector<std::pair<std::string, int>> When;
    bool Trigger = false;  // its parameter goes back to 0 when the rule is used
    std::string In;        // only in this state; empty for any
    std::string Play;
  };

  std::string Start;               // the state that plays when nobody has said anything; may be none
  std::vector<std::string> Parts;  // paths from the node with the animator
  std::vector<Clip> States;
  std::vector<Rule> Rules;

  // The state of that name, or none.
  const Clip* State(std::string_view name) const;

  // The set at assets/clips/<name>.json, read once a run; none when it is missing or broken, which is
  // reported.
  static const ClipSet* Find(std::string_view name);
  // Reads a set from its text; throws ValueError for what is wrong.
  static ClipSet FromText(std::string_view text);
};
// By name, in templates.
bool ReadField(const Value& value, const ClipSet*& field);

}  // namespace engine
