#include "items/soda_bottle.h"

#include <string>

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "play/soda_particle_player.h"

namespace game {
namespace {

const engine::Register<SodaBottle> registered{"SodaBottle"};

constexpr int ShakeAnimations = 5;

}  // namespace

void SodaBottle::Describe(engine::Fields& fields) {
  fields("Color", Color);
  fields("CurrentAnimator", CurrentAnimator);
  fields("BottleSpriteRenderer", BottleSpriteRenderer);
  fields("CapSpriteRenderer", CapSpriteRenderer);
  fields("TopSpriteRenderer", TopSpriteRenderer);
  fields("CurrentSodaParticlePlayer", CurrentSodaParticlePlayer);
}

void SodaBottle::Paint(MatchType color) {
  Color = color;
  const std::string name(PictureColor(color));
  BottleSpriteRenderer->Picture = engine::Picture("items/soda_bottle_" + name);
  CapSpriteRenderer->Picture = engine::Picture("items/soda_cap_" + name);
  TopSpriteRenderer->Picture = engine::Picture("items/soda_top_" + name);
}

void SodaBottle::PlayShakeAnimation() {
  const int shake = engine::Random::Visuals().Range(0, ShakeAnimations) + 1;
  CurrentAnimator->Play(engine::Format("SodaBottleShakeAnimation{0}", shake));
  CurrentSodaParticlePlayer->Shake(Color);
}

}  // namespace game
