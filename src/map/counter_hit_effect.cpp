#include "map/counter_hit_effect.h"

#include "engine/effect.h"
#include "engine/loop.h"
#include "engine/visual_tweens.h"
#include "shell/object_pool.h"

namespace game {
namespace {

// Several coins may land almost at once, and then share one effect.
constexpr uint64_t MinFramesBetweenEffects = 2;
constexpr float SparksDuration = 1;

void PlaySparks(const engine::Template& sparksTemplate, engine::Vec3 position) {
  engine::Node& sparks = ObjectPool::Current().Spawn(sparksTemplate, position);
  sparks.Get<engine::Effect>()->Play();
  engine::CallLater(sparks, SparksDuration, [&sparks] { ObjectPool::Current().Recycle(sparks); });
}

}  // namespace

void CounterHitEffect::Play(engine::Node& icon, engine::Sprite* glow, const engine::Template& sparks) {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (frame - _lastPlayedFrame < MinFramesBetweenEffects) return;
  _lastPlayedFrame = frame;
  icon.SetScale(1);
  _hitTween.Kill();
  engine::Sequence hit(icon);
  hit.Insert(0, engine::ScaleTo(icon, 0.9f, 0.1f)).Insert(0.1f, engine::ScaleTo(icon, 1, 0.1f));
  if (glow) {
    glow->Color = engine::White.WithAlpha(0);
    hit.Insert(0, engine::FadeTo(*glow, 0.3f, 0.1f)).Insert(0.1f, engine::FadeTo(*glow, 0, 0.2f));
  }
  _hitTween = hit;
  PlaySparks(sparks, icon.WorldPosition());
}

}  // namespace game
