#include "play/boxing_glove_booster.h"

#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "play/shake_animation.h"
#include "shell/audio_manager.h"

namespace game {
namespace {
const engine::Register<BoxingGloveBooster> registered{"BoxingGloveBooster"};
}

void BoxingGloveBooster::Describe(engine::Fields& fields) {
  fields("BoxingGloveAnimator", BoxingGloveAnimator);
  fields("ExplodeParticle", ExplodeParticle);
  fields("HitParticle", HitParticle);
}

void BoxingGloveBooster::PlayAnimationIn(engine::Vec3 place, float seconds) {
  _out.Stop();
  Host().SetWorldPosition(place);
  Host().SetActive(true);
  BoxingGloveAnimator->Speed = 1 / seconds;
  BoxingGloveAnimator->Play("In");
  ExplodeParticle->Play();
  AudioManager::Play(AudioTag::BoosterBoxing, PlayMode::Frame);
}

void BoxingGloveBooster::ShakeScreen() {
  HitParticle->Play();
  ExplodeParticle->Stop();
  _shakes.clear();
  for (const auto& panel : LevelBuilder::Instance()->ShakePanels)
    _shakes.emplace_back(ShakeAnimation::Shake(*panel, 0.08f, 0.3f, 0.3f, ShakeAnimation::Direction::X));
}

void BoxingGloveBooster::PlayAnimationOut() { _out = StartRoutine(PlayOut()); }

engine::Routine BoxingGloveBooster::PlayOut() {
  for (const engine::Ref<ShakeAnimation> shake : _shakes)
    co_await engine::Until([shake] { return !shake || shake->IsShakedCompleted; });
  BoxingGloveAnimator->Speed = 1.42f;
  BoxingGloveAnimator->Play("Out");
  co_await engine::Until([this] { return !BoxingGloveAnimator->Playing(); });
  Host().SetActive(false);
}

}  // namespace game
