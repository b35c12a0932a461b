#include "play/soda_particle_player.h"

#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/template.h"

namespace game {
namespace {

const engine::Register<SodaParticlePlayer> registered{"SodaParticlePlayer"};

constexpr float OffsetMaxX = 0.1f, OffsetMinY = 0.1f, OffsetMaxY = 0.6f;
constexpr float MinScale = 0.01f, MaxScale = 0.2f;
// Seconds until a bubble at the bottom starts to fade. The higher a bubble starts, the sooner it fades.
constexpr float MaxLifeTime = 0.7f;
// Speeds and accelerations, per game step.
constexpr float MaxVelocityX = 0.001f, MinVelocityY = -0.002f, MaxVelocityY = 0.0015f;
constexpr float Buoyancy = 0.0001f, ScaleSpeed = 0.01f, FadeOutSpeed = 0.02f;

// Colours of the bubbles, in the order of MatchType.
constexpr engine::Color colors[] = {{1, 1, 0.784f, 1},           {1, 0.784f, 0.784f, 1},
                                    {0.663f, 0.827f, 0.941f, 1}, {0.796f, 1, 0.796f, 1},
                                    {1, 0.671f, 0.8f, 1},        {1, 1, 0.784f, 1}};

}  // namespace

void SodaParticlePlayer::Describe(engine::Fields& fields) {
  fields("Reference", Reference);
  fields("Count", Count);
}

void SodaParticlePlayer::OnCreated() {
  for (int i = 0; i < Count; ++i) {
    engine::Node& bubble = Reference->Instantiate(&Host());
    bubble.SetActive(false);
    bubble.SetScale(0);
    _particles.push_back({.Renderer = bubble.Get<engine::Sprite>()});
  }
}

void SodaParticlePlayer::Shake(MatchType color) {
  for (SodaParticle& bubble : _particles) Prepare(bubble, colors[IsColor(color) ? engine::Index(color) : 0]);
}

void SodaParticlePlayer::Prepare(SodaParticle& bubble, engine::Color color) {
  engine::Random& random = engine::Random::Visuals();
  engine::Node& node = bubble.Renderer->Host();
  const float y = random.Range(OffsetMinY, OffsetMaxY);
  node.SetActive(true);
  node.SetPosition(engine::Vec2(random.Range(-OffsetMaxX, OffsetMaxX), y));
  // The bubble starts at the size to which it grew last time.
  node.SetScale(bubble.Scale);
  bubble.Scale = random.Range(MinScale, MaxScale);
  bubble.Renderer->Color = color;
  bubble.Velocity = {random.Range(-MaxVelocityX, MaxVelocityX), random.Range(MinVelocityY, MaxVelocityY)};
  bubble.LifeTime = MaxLifeTime - y;  // the higher it starts, the shorter its way to the top
}

void SodaParticlePlayer::OnFrame() {
  for (SodaParticle& bubble : _particles)
    if (bubble.Renderer->IsLive()) Move(bubble);
}

void SodaParticlePlayer::Move(SodaParticle& bubble) {
  engine::Node& node = bubble.Renderer->Host();
  if (node.Scale().x < bubble.Scale) node.SetScale(node.Scale().x + ScaleSpeed);
  bubble.LifeTime -= engine::StepSeconds;
  if (bubble.LifeTime < 0) bubble.Renderer->Color.A -= FadeOutSpeed;
  if (bubble.Renderer->Color.A <= 0) return node.SetActive(false);
  bubble.Velocity.y += Buoyancy;
  node.SetPosition(engine::Vec2(node.Position()) + bubble.Velocity);
}

}  // namespace game
