#include "play/anvil_booster.h"

#include "board/level_builder.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "play/particle_pool.h"
#include "play/shake_animation.h"
#include "shell/audio_manager.h"

namespace game {
namespace {
const engine::Register<AnvilBooster> registered{"AnvilBooster"};
}

void AnvilBooster::Describe(engine::Fields& fields) {
  fields("AnvilSpriteRenderer", AnvilSpriteRenderer);
  fields("TrailSmokeParticle", TrailSmokeParticle);
}

void AnvilBooster::PlayIn(engine::Vec3 place) {
  Host().SetWorldPosition(place);
  Host().SetActive(true);
  AnvilSpriteRenderer->SetActive(true);
  TrailSmokeParticle->Play();
  AudioManager::Play(AudioTag::BoosterAnvil, PlayMode::Frame);
}

void AnvilBooster::PlayHit() {
  TrailSmokeParticle->Stop();
  AnvilSpriteRenderer->SetActive(false);
  ParticlePool::PlayParticle(&ParticlePool::AnvilHitParticle,
                             Host().WorldPosition() + engine::Vec3(0, 1.95f, 0));
  _shakes.clear();
  for (const auto& panel : LevelBuilder::Instance()->ShakePanels)
    _shakes.emplace_back(ShakeAnimation::Shake(*panel, 0.2f, 0.3f, 0, ShakeAnimation::Direction::Y));
}

engine::Routine AnvilBooster::GetWaiter() {
  for (const engine::Ref<ShakeAnimation> shake : _shakes)
    co_await engine::Until([shake] { return !shake || shake->IsShakedCompleted; });
  Host().SetActive(false);
}

}  // namespace game
