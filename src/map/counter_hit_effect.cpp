#include "map/counter_hit_effect.h"

#include "engine/effect.h"
#include "engine/loop.h"
#include "engine/visual_tweens.h"
#include "shell/object_pool.h"

namespace game {
namespace {

void PlayOnce(const engine::Template& particleTemplate, engine::Vec3 position) {
  engine::Node& particle = ObjectPool::Current().Spawn(particleTemplate, position);
  particle.Get<engine::Effect>()->Play();
  engine::CallLater(1, [&particle] { ObjectPool::Current().Recycle(particle); }).SetOwner(particle);
}

}  // namespace

void CounterHitEffect::Play(engine::Node& icon, engine::Sprite* glow, const engine::Template& particle) {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (frame - _lastFrame < 2) return;
  _lastFrame = frame;
  icon.SetScale(1);
  _sequence.Kill();
  engine::Sequence hit(icon);
  hit.Insert(0, engine::ScaleTo(icon, 0.9f, 0.1f)).Insert(0.1f, engine::ScaleTo(icon, 1, 0.1f));
  if (glow) {
    glow->Color = engine::White.WithAlpha(0);
    hit.Insert(0, engine::FadeTo(*glow, 0.3f, 0.1f)).Insert(0.1f, engine::FadeTo(*glow, 0, 0.2f));
  }
  _sequence = hit;
  PlayOnce(particle, icon.WorldPosition());
}

}  // namespace game
