#include "engine/effect_kind.h"

#include <algorithm>

#include "engine/asset_cache.h"
#include "engine/record.h"

namespace engine {
namespace {

AssetCache<EffectKind> kinds("effects");

// Reads a part of an effect. If its member "like" names an earlier part, all missing members are copied from
// that part.
EffectPart ReadPart(const EffectKind& kind, const std::string& name, const Value& value) {
  RecordReader record(value, name);
  EffectPart part;
  part.Seed = kind.Parts.size();
  std::string like;
  if (record("like", like)) {
    const auto model = std::ranges::find(kind.Parts, like, &EffectPart::Name);
    if (model == kind.Parts.end()) record.Fail("like", "no part \"" + like + "\" comes before this one");
    part = *model;  // including its seed, so that the sparks of a shadow match those of its object
  }
  part.Name = name;
  record("pictures", part.Pictures);
  record("order", part.Order);
  record("adds", part.IsAdditive);
  record("stays", part.StaysInPlace);
  record("painted", part.UsesEffectColor);
  record("framed", part.UsesEffectPicture);
  record("bursts", part.Bursts);
  record("again", part.RepeatInterval);
  record("rate", part.Rate);
  record("after", part.Delay);
  record("for", part.RateDuration);
  record("life", part.Life);
  record("at", part.Offset);
  record("area", part.Area);
  record("ring", part.Radius);
  record("angle", part.Angle);
  record("outward", part.MovesOutward);
  record("speed", part.Speed);
  record("pull", part.Acceleration);
  record("drag", part.Drag);
  record("along", part.PointsForward);
  record("size", part.Size);
  record("sizes", part.SizeCurve);
  record("turn", part.Turn);
  record("spin", part.Spin);
  record("flips", part.Flips);
  record("colors", part.Colors);
  record("last", part.LastColor);
  record("alpha", part.AlphaCurve);
  record.RejectUnknown();
  if (part.Pictures.empty() || part.Colors.empty())
    record.Fail("pictures", "a part needs pictures and colours");
  if (part.Life.Min <= 0) record.Fail("life", "must be positive");
  if (part.Bursts.empty() && part.Rate <= 0) record.Fail("bursts", "a part needs bursts or a rate");
  return part;
}

}  // namespace

bool ReadField(const Value& value, FloatRange& field) {
  if (value.IsNumber()) {
    field.Min = field.Max = float(value.AsNumber());
    return true;
  }
  return value.Size() == 2 && ReadField(value[0], field.Min) && ReadField(value[1], field.Max);
}

// Reads a burst: a number of sparks at the start, or [time, number], or [time, minimum, maximum].
bool ReadField(const Value& value, EffectPart::Burst& field) {
  if (value.IsNumber()) return ReadField(value, field.Count);
  if (value.Size() < 2 || value.Size() > 3 || !ReadField(value[0], field.Time)) return false;
  return ReadField(value[1], field.Count.Min) && ReadField(value[value.Size() - 1], field.Count.Max);
}

EffectKind EffectKind::FromText(std::string_view text) {
  EffectKind kind;
  const Value file = Value::Parse(text);
  for (const auto& [name, part] : file.Members()) kind.Parts.push_back(ReadPart(kind, name, part));
  if (kind.Parts.empty()) throw ValueError("an effect needs at least one part");
  return kind;
}

const EffectKind* EffectKind::Find(std::string_view name) { return kinds.Find(name); }

bool ReadField(const Value& value, const EffectKind*& field) {
  field = EffectKind::Find(value.AsString());
  return field;
}

}  // namespace engine
