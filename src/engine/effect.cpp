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

// Returns how many times a burst has fired, `age` seconds after its part has started.
int BurstCountAt(double age, const EffectPart::Burst& burst, float repeatInterval) {
  if (age < burst.Time) return 0;
  return repeatInterval > 0 ? int((age - burst.Time) / repeatInterval) + 1 : 1;
}
// Returns how many sparks a part has emitted at its constant `Rate`, `age` seconds after it has started.
int StreamCountAt(double age, const EffectPart& part) {
  const double duration = part.RateDuration > 0 ? double(part.RateDuration) : Never;
  return int(std::clamp(age, 0.0, duration) * double(part.Rate));
}

// Returns the age of the effect at which a part emits its last spark.
double LastSpawnAge(const EffectPart& part) {
  if (part.RepeatInterval > 0 || (part.Rate > 0 && part.RateDuration <= 0)) return Never;
  float last = part.Rate > 0 ? part.RateDuration : 0;
  for (const EffectPart::Burst& burst : part.Bursts) last = std::max(last, burst.Time);
  return part.Delay + last;
}

Vec2 Direction(float degrees) {
  return {std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)};
}

// Random values of a spark, computed from its seed alone. A spark and its shadow have the same seed, so they
// get the same values.
struct RandomValues {
  float Life, Radius, AreaX, AreaY, Speed, Size, Turn, Spin, Flips, FlipStart, Picture, Color;
  float RadiusAngle, Angle;
  explicit RandomValues(uint64_t seed) {
    Random random(seed);
    for (float* value :
         {&Life, &Radius, &AreaX, &AreaY, &Speed, &Size, &Turn, &Spin, &Flips, &FlipStart, &Picture, &Color})
      *value = random.Value();
    // Spreads the directions of successive sparks evenly, so that even a small burst has no gap.
    RadiusAngle = Spread(seed, 0.618033989);
    Angle = Spread(seed, 0.754877666);
  }
  static float Spread(uint64_t seed, double step) {
    const double all = double(seed & 0xFFFFFFFF) * step;
    return float(all - std::floor(all));
  }
};

// Position and speed of a spark, in the space of the effect's node.
struct Motion {
  Vec2 Position, Speed;
  Motion(const EffectPart& part, const RandomValues& values, float age) {
    // Effect of the drag after `age` seconds. `slowed`: remaining fraction of the initial speed; `coasted`:
    // distance covered with an initial speed of 1; `pulled`: distance covered from rest with a constant
    // acceleration of 1.
    const float slowed = part.Drag > 0 ? std::exp(-part.Drag * age) : 1;
    const float coasted = part.Drag > 0 ? (1 - slowed) / part.Drag : age;
    const float pulled = part.Drag > 0 ? (age - coasted) / part.Drag : age * age / 2;
    const Vec2 outward = Direction(values.RadiusAngle * 360);
    const Vec2 direction = part.MovesOutward ? outward : Direction(part.Angle.At(values.Angle));
    const Vec2 initialSpeed = direction * part.Speed.At(values.Speed);
    Position = part.Offset + part.Area * (Vec2(values.AreaX, values.AreaY) - 0.5f) +
               outward * part.Radius.At(values.Radius);
    Position += initialSpeed * coasted + part.Acceleration * pulled;
    Speed = initialSpeed * slowed + part.Acceleration * coasted;
  }
};

void DrawSpark(Painter& painter, const Node& node, const EffectPart& part, const Effect::SparkQuad& quad) {
  const Transform2D world = painter.WorldTransform();
  // Converts a position on the quad, from (−1, −1) to (1, 1), to pixels.
  const auto corner = [&](float x, float y) { return world.At(quad.Center + quad.Right * x + quad.Up * y); };
  const Vec2 middle = corner(0, 0);
  const Vec2 reach = glm::abs(corner(1, 0) - middle) + glm::abs(corner(0, 1) - middle);
  if (!painter.IsVisible(middle - reach, middle + reach)) return;
  const PicturePages::LoadedPicture& picture = painter.Find(quad.Picture);
  const Vec2 min = picture.Bounds.Min / picture.Size * 2.0f, max = picture.Bounds.Max / picture.Size * 2.0f;
  const VertexColor color(quad.Color, part.IsAdditive);
  const TextureRegion& region = picture.Region;
  Vertex* vertex = painter.AddQuads(node, region.Page, 1, part.Order);
  vertex[0] = {corner(min.x, max.y), color, region.Min};
  vertex[1] = {corner(max.x, max.y), color, {region.Max.x, region.Min.y}};
  vertex[2] = {corner(max.x, min.y), color, region.Max};
  vertex[3] = {corner(min.x, min.y), color, {region.Min.x, region.Max.y}};
}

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

void Effect::OnDisabled() {
  Clear();
  for (Emitter& emitter : _emitters) emitter.IsHidden = false;
}

void Effect::CreateEmitters() {
  if (!Kind || !_emitters.empty()) return;
  _emitters.reserve(Kind->Parts.size());
  for (const EffectPart& part : Kind->Parts) _emitters.push_back({&part, {}});
}

void Effect::Play() {
  CreateEmitters();
  const uint64_t effectSeed = uint64_t(Random::Visuals().Range(0, 1 << 30));
  for (Emitter& emitter : _emitters) {
    const int seed = Random(effectSeed + emitter.Part->Seed).Range(0, 1 << 30);
    // Sparks get consecutive seeds. The shift keeps those of different emitters apart.
    emitter.NextSeed = uint64_t(seed) << 16;
  }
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

void Effect::HidePart(std::string_view name) {
  CreateEmitters();
  for (Emitter& emitter : _emitters)
    if (emitter.Part->Name == name) emitter.IsHidden = true;
}

void Effect::OnLateFrame() {
  if (_playing && _frame != Loop::CurrentFrame() && !(Backdrop::IsPaused(Host()) && IsEndless())) Advance();
}

// Whether the effect repeats for ever. The trails of flying objects don't count, because each flight ends.
// Their sparks stay in place.
bool Effect::IsEndless() const {
  return !_stopped && std::ranges::any_of(_emitters, [](const Emitter& emitter) {
    return !emitter.IsHidden && !emitter.Part->StaysInPlace && LastSpawnAge(*emitter.Part) == Never;
  });
}

void Effect::Advance() {
  BeginFrame();
  const double from = _age;
  // The first step only emits what is due at once. It runs in the frame in which Play is called.
  const double to = from < 0 ? RoundingMargin : from + double(StepSeconds);
  _age = to;
  const Transform currentTransform = CurrentTransform();
  bool isStillPlaying = false;
  for (Emitter& emitter : _emitters) {
    std::erase_if(emitter.Sparks, [&](const Spark& spark) {
      return spark.SpawnedAt + double(spark.Life) <= _time + RoundingMargin;
    });
    if (!_stopped && !emitter.IsHidden) {
      const double delay = emitter.Part->Delay;
      Emit(emitter, from - delay, to - delay, currentTransform);
      isStillPlaying |= to < LastSpawnAge(*emitter.Part);
    }
    isStillPlaying |= !emitter.Sparks.empty();
  }
  _lastTransform = currentTransform;
  _playing = isStillPlaying;
}

// Advances the time, unless the effect is played a second time in the same frame. Then it removes the sparks
// of the first time, so that there is one burst, not two on top of each other.
void Effect::BeginFrame() {
  if (_frame != Loop::CurrentFrame()) {
    _frame = Loop::CurrentFrame();
    _time += double(StepSeconds);
    return;
  }
  for (Emitter& emitter : _emitters)
    std::erase_if(emitter.Sparks, [&](const Spark& spark) { return spark.SpawnedAt == _time; });
}

// Emits all sparks that are due while the age of the part grows from `from` to `to` seconds. If the node has
// moved, the sparks of a stream are spread along its path.
void Effect::Emit(Emitter& emitter, double from, double to, const Transform& currentTransform) {
  const EffectPart& part = *emitter.Part;
  for (const EffectPart::Burst& burst : part.Bursts) {
    const int burstCount =
        BurstCountAt(to, burst, part.RepeatInterval) - BurstCountAt(from, burst, part.RepeatInterval);
    for (int i = 0; i < burstCount; ++i) {
      // The next spark uses `NextSeed` itself. With the inverted seed, its values don't depend on this one.
      const float random = Random(~emitter.NextSeed).Value();
      const int sparkCount = int(burst.Count.At(random) * Count + 0.5f);
      emitter.Sparks.reserve(emitter.Sparks.size() + size_t(std::max(sparkCount, 0)));
      for (int spark = 0; spark < sparkCount; ++spark) AddSpark(emitter, currentTransform);
    }
  }
  const int streamCount = StreamCountAt(to, part) - StreamCountAt(from, part);
  const Vec2 path = currentTransform.Origin - _lastTransform.Origin;
  for (int i = 1; i <= streamCount; ++i) {
    const Vec2 origin = _lastTransform.Origin + path * (float(i) / float(streamCount));
    AddSpark(emitter, {origin, currentTransform.Right, currentTransform.Up});
  }
}

void Effect::AddSpark(Emitter& emitter, const Transform& transform) const {
  const uint64_t seed = emitter.NextSeed++;
  const float life = emitter.Part->Life.At(RandomValues(seed).Life);
  emitter.Sparks.push_back({.Seed = seed, .SpawnedAt = _time, .Life = life, .SpawnTransform = transform});
}

Effect::Transform Effect::CurrentTransform() const {
  const Matrix& world = Host().World();
  return {Vec2(world[3]), Vec2(world[0]), Vec2(world[1])};
}

Effect::SparkQuad Effect::ComputeQuad(const EffectPart& part, const Spark& spark) const {
  const RandomValues values(spark.Seed);
  const float age = float(_time - spark.SpawnedAt), life = age / spark.Life;
  const Motion motion(part, values, age);
  const size_t pictureCount = part.Pictures.size();
  const size_t pictureIndex =
      part.UsesEffectPicture ? size_t(Frame) % pictureCount : size_t(values.Picture * float(pictureCount));
  const Picture picture = part.Pictures[pictureIndex];
  const Vec2 pictureSize = picture.Size();

  const float angle = part.PointsForward ? std::atan2(motion.Speed.y, motion.Speed.x) / DegreesToRadians
                                         : part.Turn.At(values.Turn) + part.Spin.At(values.Spin) * age;
  const float halfWidth = part.Size.At(values.Size) * part.SizeCurve.At(life) / 2;
  // A flipping spark turns like a piece of paper: its height shrinks and grows, and is negative from behind.
  const float flips = part.Flips.At(values.Flips);
  const float flipScale = flips == 0 ? 1 : std::cos(2 * Pi * (flips * age + values.FlipStart));

  const Transform transform = part.StaysInPlace ? spark.SpawnTransform : CurrentTransform();
  const auto toWorld = [&](Vec2 v) { return transform.Right * v.x + transform.Up * v.y; };
  return {.Picture = picture,
          .Center = transform.Origin + toWorld(motion.Position),
          .Right = toWorld(Direction(angle) * halfWidth),
          .Up = toWorld(Direction(angle + 90) * halfWidth * flipScale * pictureSize.y / pictureSize.x),
          .Color = ColorOf(part, values.Color, life)};
}

// Returns the colour of a spark. `random`: its random value for the choice of a colour; `life`: fraction of
// its life that has passed.
Color Effect::ColorOf(const EffectPart& part, float random, float life) const {
  engine::Color color = part.Colors[size_t(random * float(part.Colors.size()))];
  if (part.LastColor) color = Lerp(color, *part.LastColor, life);
  if (part.UsesEffectColor)
    color = {color.R * Color.R, color.G * Color.G, color.B * Color.B, color.A * Color.A};
  color.A *= part.AlphaCurve.At(life);
  return color;
}

std::vector<Effect::SparkQuad> Effect::Sparks() const {
  std::vector<SparkQuad> sparks;
  for (const Emitter& emitter : _emitters)
    for (const Spark& spark : emitter.Sparks) sparks.push_back(ComputeQuad(*emitter.Part, spark));
  return sparks;
}

void Effect::OnDraw(Painter& painter) {
  for (const Emitter& emitter : _emitters)
    for (const Spark& spark : emitter.Sparks)
      DrawSpark(painter, Host(), *emitter.Part, ComputeQuad(*emitter.Part, spark));
}

}  // namespace engine
