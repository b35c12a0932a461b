#include "engine/clip.h"

#include <algorithm>

#include "engine/asset_cache.h"
#include "engine/record.h"

namespace engine {
namespace {

using Property = Clip::Property;
using Values = glm::vec4;

bool ReadPosition(const Value& value, Values& out) {
  Vec3 position;
  if (!ReadField(value, position)) return false;
  out = {position, 0};
  return true;
}
bool ReadNumber(const Value& value, Values& out) { return ReadField(value, out.x); }
// Reads a rotation: one angle about z, or one for each axis.
bool ReadRotation(const Value& value, Values& out) {
  return value.IsNumber() ? ReadField(value, out.z) : ReadPosition(value, out);
}
// Reads a scale: one number for both axes, or one for each.
bool ReadScale(const Value& value, Values& out) {
  if (!value.IsNumber()) return ReadPosition(value, out);
  out.x = out.y = float(value.AsNumber());
  return true;
}
bool ReadColor(const Value& value, Values& out) {
  Color color;
  if (!ReadField(value, color)) return false;
  out = {color.R, color.G, color.B, color.A};
  return true;
}
bool ReadActive(const Value& value, Values& out) {
  out.x = value.AsBool();
  return value.IsBool();
}

struct PropertyReader {
  std::string_view Name;
  Property TargetProperty;
  bool (*Read)(const Value&, Values&);  // null for pictures
};
constexpr PropertyReader properties[] = {
    {"at", Property::At, ReadPosition},      {"turn", Property::Turn, ReadRotation},
    {"scale", Property::Scale, ReadScale},   {"color", Property::Color, ReadColor},
    {"alpha", Property::Alpha, ReadNumber},  {"picture", Property::Picture, nullptr},
    {"active", Property::Active, ReadActive}};

// Reads a key of a clip, written as [time, value] or [time, value, ease].
bool ReadKey(const Value& value, const PropertyReader& property, Clip::Key& key) {
  if (!value.IsList() || value.Size() < 2 || value.Size() > 3 || !ReadField(value[0], key.Time)) return false;
  if (value.Size() == 3 && !ReadField(value[2], key.Ease)) return false;
  return property.Read ? property.Read(value[1], key.Value) : ReadField(value[1], key.Picture);
}

// Reads the keys of one property. `part`: the object that contains the list, for error messages.
std::vector<Clip::Key> ReadKeys(const Value& list, const PropertyReader& property, const RecordReader& part) {
  std::vector<Clip::Key> keys;
  for (const Value& item : list.Items()) {
    Clip::Key key;
    if (!ReadKey(item, property, key)) part.Fail(property.Name, "invalid key: " + item.Text());
    if (!keys.empty() && key.Time <= keys.back().Time)
      part.Fail(property.Name, "the times of the keys must increase");
    keys.push_back(key);
  }
  if (keys.empty()) part.Fail(property.Name, "expected a list of keys");
  return keys;
}

// Reads all tracks of a part. `path`: path of the part, from the node with the animator.
void ReadPart(ClipSet& set, Clip& clip, const std::string& path, const Value& tracks) {
  RecordReader part(tracks, clip.Name + "." + path);
  const auto known = std::ranges::find(set.Parts, path);
  const int partIndex = int(known - set.Parts.begin());
  if (known == set.Parts.end()) set.Parts.push_back(path);
  for (const PropertyReader& property : properties)
    if (const Value* keys = part.Find(property.Name))
      clip.Tracks.push_back({partIndex, property.TargetProperty, ReadKeys(*keys, property, part)});
  part.RejectUnknown();
}

// Reads an event, written as [time, name] or [time, name, value].
Clip::Event ReadEvent(const Value& value, const RecordReader& state) {
  Clip::Event event{.Name = value[1].AsString(), .Value = value[2].AsString()};
  if (!ReadField(value[0], event.Time) || event.Name.empty())
    state.Fail("events", "invalid event: " + value.Text());
  return event;
}

// Returns the time of the last key or event.
float LastTime(const Clip& clip) {
  float last = clip.Events.empty() ? 0 : clip.Events.back().Time;
  for (const Clip::Track& track : clip.Tracks) last = std::max(last, track.Keys.back().Time);
  return last;
}

Clip ReadState(ClipSet& set, const std::string& name, const Value& value) {
  Clip clip;
  clip.Name = name;
  RecordReader record(value, name);
  if (const Value* parts = record.Find("parts"))
    for (const auto& [path, tracks] : parts->Members()) ReadPart(set, clip, path, tracks);
  if (const Value* events = record.Find("events"))
    for (const Value& event : events->Items()) clip.Events.push_back(ReadEvent(event, record));
  std::ranges::stable_sort(clip.Events, {}, &Clip::Event::Time);
  clip.Length = LastTime(clip);
  record("length", clip.Length);
  if (clip.Length <= 0 || clip.Length < LastTime(clip))
    record.Fail("length", "must be positive and not end before the last key or event");
  record("loops", clip.Loops);
  record("then", clip.Then);
  record.RejectUnknown();
  return clip;
}

// Reads a rule. Its "when" is either the name of a trigger, or an object that lists parameters and the values
// that they must have.
ClipSet::Rule ReadRule(const Value& value) {
  RecordReader record(value, "rules");
  ClipSet::Rule rule;
  const Value* when = record.Find("when");
  if (when && when->IsString()) {
    rule.Trigger = true;
    rule.When.emplace_back(when->AsString(), 1);
  } else if (when) {
    for (const auto& [parameter, expected] : when->Members())
      rule.When.emplace_back(parameter, int(expected.IsBool() ? expected.AsBool() : expected.AsNumber()));
  }
  if (rule.When.empty()) record.Fail("when", "expected a trigger or an object with parameters");
  record("in", rule.In);
  record("play", rule.Play);
  if (rule.Play.empty()) record.Fail("play", "expected the name of a state");
  record.RejectUnknown();
  return rule;
}

AssetCache<ClipSet> sets("clips");

}  // namespace

const Clip::Key& Clip::Track::KeyAt(float time) const {
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  return next == Keys.begin() ? *next : next[-1];
}

glm::vec4 Clip::Track::ValueAt(float time) const {
  const Key& from = KeyAt(time);
  const bool isDiscrete = TargetProperty == Property::Active;
  if (time <= from.Time || &from == &Keys.back() || isDiscrete) return from.Value;
  const Key& to = *(&from + 1);  // the next key
  return from.Value + (to.Value - from.Value) * Eased(to.Ease, (time - from.Time) / (to.Time - from.Time));
}

const Clip* ClipSet::State(std::string_view name) const {
  const auto found = std::ranges::find(States, name, &Clip::Name);
  return found == States.end() ? nullptr : &*found;
}

ClipSet ClipSet::FromText(std::string_view text) {
  const Value file = Value::Parse(text);
  RecordReader record(file, "clips");
  ClipSet set;
  record("start", set.Start);
  if (const Value* states = record.Find("states"))
    for (const auto& [name, state] : states->Members()) set.States.push_back(ReadState(set, name, state));
  if (const Value* rules = record.Find("rules"))
    for (const Value& rule : rules->Items()) set.Rules.push_back(ReadRule(rule));
  record.RejectUnknown();
  auto check = [&](const std::string& state) {
    if (!state.empty() && !set.State(state)) throw ValueError("no state \"" + state + "\"");
  };
  check(set.Start);
  for (const Clip& clip : set.States) check(clip.Then);
  for (const Rule& rule : set.Rules) check(rule.Play), check(rule.In);
  return set;
}

const ClipSet* ClipSet::Find(std::string_view name) { return sets.Find(name); }

bool ReadField(const Value& value, const ClipSet*& field) {
  field = ClipSet::Find(value.AsString());
  return field;
}

}  // namespace engine
