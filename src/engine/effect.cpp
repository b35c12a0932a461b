#include "engine/effect.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/backdrop.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/random.h"

namespace engine {
namespace {

const Register<Effect> registered{"effect"};

constexpr double Never = std::numeric_limits<double>::infinity();
// Tolerance for rounding errors, in seconds. Without it, sparks could appear or disappear a frame late.
constexpr double RoundingMargin = 1e-5;

// Returns how many times a burst has fired, `age` seconds after its part has started. `again`: interval
// between repeats, in seconds; 0 if the burst fires only once.
int CountUntil(const EffectPart::Burst& burst, float again, double age) {
  if (age < burst.Time) return 0;
  return again > 0 ? int((age - burst.Time) / again) + 1 : 1;
}
// Returns how many sparks a part has emitted at its constant `Rate`, `age` seconds after it has started.
int CountUntil(const EffectPart& part, double age) {
  return int(std::clamp(age, 0.0, part.For > 0 ? double(part.For) : Never) * double(part.Rate));
}

// Returns the age of the effect at which a part emits its last spark.
double LastSpawnAge(const EffectPart& part) {
  if (part.Again > 0 || (part.Rate > 0 && part.For <= 0)) return Never;
  float last = part.Rate > 0 ? part.For : 0;
  for (const EffectPart::Burst& burst : part.Bursts) last = std::max(last, burst.Time);
  return part.After + last;
}

Vec2 Direction(float degrees) {
  return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)};
}

// Random values of a spark, computed from its seed alone. A spark and its shadow have the same seed, so they
// get the same values.
struct RandomValues {
  float Ring, AreaX, AreaY, Speed, Size, Turn, Spin, Flips, Flipped, Picture, Color;
  float RingAngle, Angle;
  explicit RandomValues(uint64_t seed) {
    Random random(seed);
    random.Value();  // skips the value from which Emit has computed the lifetime
    for (float* value :
         {&Ring, &AreaX, &AreaY, &Speed, &Size, &Turn, &Spin, &Flips, &Flipped, &Picture, &Color})
      *value = random.Value();
    // Spreads the directions of successive sparks evenly, so that even a small burst has no gap.
    RingAngle = Spread(seed, 0.618033989);
    Angle = Spread(seed, 0.754877666);
  }
  static float Spread(uint64_t seed, double step) {
    const double all = double(seed & 0xFFFFFFFF) * step;
    return float(all - std::floor(all));
  }
};

// Position and speed of a spark, in the space of the effect's node.
struct Motion {
  Vec2 At, Speed;
  Motion(const EffectPart& part, const RandomValues& values, float age) {
    // Effect of the drag after `age` seconds. `slowed`: remaining fraction of the initial speed; `coasted`:
    // distance covered with an initial speed of 1; `pulled`: distance covered from rest with a constant
    // acceleration of 1.
    const float slowed = part.Drag > 0 ? std::exp(-part.Drag * age) : 1;
    const float coasted = part.Drag > 0 ? (1 - slowed) / part.Drag : age;
    const float pulled = part.Drag > 0 ? (age - coasted) / part.Drag : age * age / 2;
    const Vec2 out = Direction(values.RingAngle * 360);
    const Vec2 start =
        (part.Outward ? out : Direction(part.Angle.At(values.Angle))) * part.Speed.At(values.Speed);
    At = part.At + part.Area * (Vec2(values.AreaX, values.AreaY) - 0.5f) + out * part.Ring.At(values.Ring);
    At += start * coasted + part.Pull * pulled;
    Speed = start * slowed + part.Pull * coasted;
  }
};

}  // namespace

void Effect::Describe(Fields& fields) {
  fields("Kind", Kind);
  fields("Plays", Plays);
  fields("Color", Color);
  fields("Count", Count);
  fields("Frame", Frame);
  fields.Action("Play", [this] { Play(); });
  fields.Action("Stop", [this] { Stop(); });
}

void Effect::OnEnabled() {
  if (Plays) Play();
}

void Effect::CreateEmitters() {
  if (!Kind || !_emitters.empty()) return;
  _emitters.reserve(Kind->Parts.size());
  for (const EffectPart& part : Kind->Parts) _emitters.push_back({&part, {}});
}

void Effect::Play() {
  CreateEmitters();
  const int seed = Random::Visuals().Range(0, 1 << 30);
  for (Emitter& emitter : _emitters)
    emitter.NextSeed = uint64_t(Random(uint64_t(seed) + emitter.Part->Seed).Range(0, 1 << 30)) << 16;
  _playing = true;
  _stopped = false;
  _age = -1;
  _lastTransform = CurrentTransform();
  Advance();
}

void Effect::Clear() {
  for (Emitter& emitter : _emitters) emitter.Sparks.clear();
  _playing = false;
  _time = 0;
}

void Effect::SetPartEmitting(std::string_view name, bool isEmitting) {
  CreateEmitters();
  for (Emitter& emitter : _emitters)
    if (emitter.Part->Name == name) emitter.IsEmitting = isEmitting;
}

void Effect::OnLateFrame() {
  if (_playing && _frame != Loop::CurrentFrame() && !(Backdrop::IsPaused(Host()) && IsEndless())) Advance();
}

// Whether the effect repeats for ever. The trails of flying objects don't count, because each flight ends.
// Their parts have `Stays` set.
bool Effect::IsEndless() const {
  return !_stopped && std::ranges::any_of(_emitters, [](const Emitter& emitter) {
    return emitter.IsEmitting && !emitter.Part->Stays && LastSpawnAge(*emitter.Part) == Never;
  });
}

void Effect::Advance() {
  // If the effect is played twice in a frame, it shows one burst, not two on top of each other.
  const bool again = std::exchange(_frame, Loop::CurrentFrame()) == Loop::CurrentFrame();
  if (again)
    for (Emitter& emitter : _emitters)
      std::erase_if(emitter.Sparks, [&](const Spark& spark) { return spark.SpawnedAt == _time; });
  else
    _time += double(StepSeconds);
  const double from = _age, to = from < 0 ? RoundingMargin : from + double(StepSeconds);
  _age = to;
  const Transform currentTransform = CurrentTransform();
  bool isStillPlaying = false;
  for (Emitter& emitter : _emitters) {
    std::erase_if(emitter.Sparks, [&](const Spark& spark) {
      return spark.SpawnedAt + double(spark.Life) <= _time + RoundingMargin;
    });
    if (!_stopped && emitter.IsEmitting) {
      Emit(emitter, from - emitter.Part->After, to - emitter.Part->After, currentTransform);
      isStillPlaying |= to < LastSpawnAge(*emitter.Part);
    }
    isStillPlaying |= !emitter.Sparks.empty();
  }
  _lastTransform = currentTransform;
  _playing = isStillPlaying;
}

// Emits all sparks that are due while the age of the part grows from `from` to `to` seconds. If the node has
// moved, the sparks of a stream are spread along its path.
void Effect::Emit(Emitter& emitter, double from, double to, Transform currentTransform) {
  const EffectPart& part = *emitter.Part;
  auto add = [&](Transform transform) {
    Spark spark{emitter.NextSeed++, _time, 0, transform};
    spark.Life = part.Life.At(Random(spark.Seed).Value());
    emitter.Sparks.push_back(spark);
  };
  for (const EffectPart::Burst& burst : part.Bursts) {
    for (int i = CountUntil(burst, part.Again, from); i < CountUntil(burst, part.Again, to); ++i) {
      const int count = int(burst.Count.At(Random(~emitter.NextSeed).Value()) * Count + 0.5f);
      emitter.Sparks.reserve(emitter.Sparks.size() + size_t(std::max(count, 0)));
      for (int spark = 0; spark < count; ++spark) add(currentTransform);
    }
  }
  const int count = CountUntil(part, to) - CountUntil(part, from);
  for (int i = 1; i <= count; ++i) {
    const Vec2 origin =
        _lastTransform.Origin + (currentTransform.Origin - _lastTransform.Origin) * (float(i) / float(count));
    add({origin, currentTransform.Right, currentTransform.Up});
  }
}

Effect::Transform Effect::CurrentTransform() const {
  const Matrix& world = Host().World();
  return {Vec2(world[3]), Vec2(world[0]), Vec2(world[1])};
}

Effect::SparkQuad Effect::ComputeQuad(const EffectPart& part, const Spark& spark) const {
  const RandomValues values(spark.Seed);
  const float age = float(_time - spark.SpawnedAt), life = age / spark.Life;
  const Motion motion(part, values, age);
  const float turn = part.Along ? std::atan2(motion.Speed.y, motion.Speed.x) / DegreesToRadians
                                : part.Turn.At(values.Turn) + part.Spin.At(values.Spin) * age;
  const float flips = part.Flips.At(values.Flips);
  const float flipScale = flips == 0 ? 1 : std::cos(2 * Pi * (flips * age + values.Flipped));

  SparkQuad quad;
  const size_t count = part.Pictures.size();
  quad.Picture = part.Pictures[part.Framed ? size_t(Frame) % count : size_t(values.Picture * float(count))];
  const Vec2 shape = quad.Picture.Size();
  const float half = part.Size.At(values.Size) * part.Sizes.At(life) / 2;
  const Transform transform = part.Stays ? spark.SpawnTransform : CurrentTransform();
  const auto toWorld = [&](Vec2 v) { return transform.Right * v.x + transform.Up * v.y; };
  quad.Center = transform.Origin + toWorld(motion.At);
  quad.Right = toWorld(Direction(turn) * half);
  quad.Up = toWorld(Direction(turn + 90) * half * flipScale * shape.y / shape.x);
  quad.Color = ColorOf(part, values.Color, life);
  return quad;
}

Color Effect::ColorOf(const EffectPart& part, float random, float life) const {
  engine::Color color = part.Colors[size_t(random * float(part.Colors.size()))];
  if (part.Last) color = Lerp(color, *part.Last, life);
  if (part.Painted) color = {color.R * Color.R, color.G * Color.G, color.B * Color.B, color.A * Color.A};
  color.A *= part.Alpha.At(life);
  return color;
}

std::vector<Effect::SparkQuad> Effect::Sparks() const {
  std::vector<SparkQuad> sparks;
  for (const Emitter& emitter : _emitters)
    for (const Spark& spark : emitter.Sparks) sparks.push_back(ComputeQuad(*emitter.Part, spark));
  return sparks;
}

void Effect::OnDraw(Painter& painter) {
  const Transform2D world = painter.WorldTransform();
  for (const Emitter& emitter : _emitters) {
    for (const Spark& spark : emitter.Sparks) {
      const SparkQuad quad = ComputeQuad(*emitter.Part, spark);
      const auto corner = [&](float x, float y) {
        return world.At(quad.Center + quad.Right * x + quad.Up * y);
      };
      const Vec2 middle = corner(0, 0);
      const Vec2 reach = glm::abs(corner(1, 0) - middle) + glm::abs(corner(0, 1) - middle);
      if (!painter.IsVisible(middle - reach, middle + reach)) continue;
      const PicturePages::LoadedPicture& picture = painter.Find(quad.Picture);
      const Vec2 min = picture.Bounds.Min / picture.Size * 2.0f,
                 max = picture.Bounds.Max / picture.Size * 2.0f;
      const VertexColor color(quad.Color, emitter.Part->Adds);
      const TextureRegion& part = picture.Region;
      Vertex* vertex = painter.AddQuads(Host(), part.Page, 1, emitter.Part->Order);
      vertex[0] = {corner(min.x, max.y), color, part.Min};
      vertex[1] = {corner(max.x, max.y), color, {part.Max.x, part.Min.y}};
      vertex[2] = {corner(max.x, min.y), color, part.Max};
      vertex[3] = {corner(min.x, min.y), color, {part.Min.x, part.Max.y}};
    }
  }
}

}  // namespace engine
