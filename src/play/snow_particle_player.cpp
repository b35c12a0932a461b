#include "play/snow_particle_player.h"

#include <cmath>

#include "engine/fields.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/template.h"

namespace game {
namespace {

const engine::Register<SnowParticlePlayer> registered{"SnowParticlePlayer"};

// Vertical movement of the flakes. In each game step, Gravity is added to a flake's velocity. The flake then
// rises by the velocity times VelocityFactor.
constexpr float Gravity = -0.12f, VelocityFactor = 0.0015f;
// The sideways velocity of each flake follows a sine wave of random amplitude and frequency. `RandomInc`:
// lowest amplitude, and lowest frequency in radians per game step. `RadMax`: highest amplitude.
constexpr float RandomInc = 0.001f, RadMax = 0.015f;
// Flakes that leave the globe below this height stay hidden until the globe is shaken again.
constexpr float GroundY = -0.4f;

engine::Random& Visuals() { return engine::Random::Visuals(); }

}  // namespace

void SnowParticlePlayer::Describe(engine::Fields& fields) {
  fields("Reference", Reference);
  fields("Count", Count);
  fields("Radius", Radius);
  fields("InnerRadius", InnerRadius);
}

void SnowParticlePlayer::CreateFlakes() {
  while (int(_particles.size()) < Count) {
    engine::Node& flake = Reference->Instantiate(&Host());
    flake.SetActive(false);
    _particles.push_back({.Content = flake, .Time = float(Visuals().Range(1, 100))});
  }
}

void SnowParticlePlayer::Shake() {
  for (SnowParticle& flake : _particles) Reset(flake);
  Move();
}

// Gives the flake a random size, position and movement.
void SnowParticlePlayer::Reset(SnowParticle& flake) {
  flake.Velocity = Visuals().Range(0.1f, 2.5f);                  // upwards
  flake.Radius = Visuals().Range(RandomInc, RadMax);             // greatest movement to the side
  flake.Increment = float(Visuals().Range(1, 100)) * RandomInc;  // frequency of the movement to the side
  flake.Active = true;
  flake.Content->SetPosition(engine::Vec2(Visuals().Range(-Radius, Radius), Visuals().Range(GroundY, 0.2f)));
  flake.Content->SetScale(Visuals().Range(0.1f, 0.4f));
}

void SnowParticlePlayer::Move() {
  for (SnowParticle& flake : _particles)
    if (flake.Active) Move(flake);
}

void SnowParticlePlayer::Move(SnowParticle& flake) {
  flake.Velocity += Gravity;
  flake.Time += flake.Increment;
  engine::Vec2 position = engine::Vec2(flake.Content->Position());
  position += engine::Vec2(std::sin(flake.Time) * flake.Radius, flake.Velocity * VelocityFactor);
  flake.Content->SetPosition(position);
  const bool isVisible = IsInGlobe(position);
  flake.Content->SetActive(isVisible);
  if (!isVisible && position.y < GroundY) flake.Active = false;
}

bool SnowParticlePlayer::IsInGlobe(engine::Vec2 position) const {
  const float squaredDistance = position.x * position.x + position.y * position.y;
  return squaredDistance <= Radius * Radius - InnerRadius;  // InnerRadius is used without squaring it
}

}  // namespace game
