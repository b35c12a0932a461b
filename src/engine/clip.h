// Animations for the parts of a piece or a character, as described in assets/clips/README.md.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/ease.h"
#include "engine/math.h"
#include "engine/picture.h"

namespace engine {

// Animation for one state: how the parts change over time, and which events happen along the way.
struct Clip {
  enum class Property : uint8_t { At, Turn, Scale, Alpha, Color, Picture, Active };
  // The value of a property at a point in time. Between two keys, numbers are interpolated with the ease of
  // the second key.
  struct Key {
    float Time = 0;
    glm::vec4 Value{0, 0, 0, 0};
    engine::Picture Picture;
    engine::Ease Ease = engine::Ease::InOutSine;
  };
  struct Track {
    int PartIndex = 0;  // index in ClipSet::Parts
    Property TargetProperty = Property::At;
    std::vector<Key> Keys;

    glm::vec4 ValueAt(float time) const;
    const Key& KeyAt(float time) const;
  };
  struct Event {
    float Time = 0;
    std::string Name, Value;
  };

  std::string Name;
  float Length = 0;  // seconds, more than 0
  bool Loops = false;
  std::string Then;  // name of the next state; empty for none
  std::vector<Track> Tracks;
  std::vector<Event> Events;  // sorted by time
};

// Clips for all states of one type of piece or character.
struct ClipSet {
  // A rule that plays a state as soon as parameters have certain values.
  struct Rule {
    std::vector<std::pair<std::string, int>> When;
    bool Trigger = false;  // whether using the rule resets its parameter to 0
    std::string In;        // the state in which the rule applies; empty for any
    std::string Play;
  };

  std::string Start;               // state that plays by default; empty for none
  std::vector<std::string> Parts;  // paths from the node with the animator
  std::vector<Clip> States;
  std::vector<Rule> Rules;

  // Returns the state with this name, or null.
  const Clip* State(std::string_view name) const;

  // Returns the clip set at assets/clips/<name>.json, which is read once per run. If the file is missing or
  // invalid, logs an error and returns null.
  static const ClipSet* Find(std::string_view name);
  // Parses a clip set. Throws a ValueError if the text is invalid.
  static ClipSet FromText(std::string_view text);
};
// Finds the clip set that a template refers to by name.
bool ReadField(const Value& value, const ClipSet*& field);

}  // namespace engine
