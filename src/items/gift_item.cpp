#include "items/gift_item.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "play/snow_particle_player.h"

namespace game {
namespace {

const engine::Register<GiftItem> registered{"GiftItem"};

constexpr int BounceAnimations = 5;

}  // namespace

void GiftItem::Describe(engine::Fields& fields) {
  TransformingItem::Describe(fields);
  fields("CurrentSnowParticlePlayer", CurrentSnowParticlePlayer);
}

void GiftItem::OnItemCreated(Level& level) {
  TransformingItem::OnItemCreated(level);
  CurrentSnowParticlePlayer->CreateFlakes();
}

void GiftItem::StartTranformationToNewLayer() {
  PlayParticle(0);
  PlayAudio(0);
  PlayTransformation("SnowGlobeTransitionAnimation");
  CurrentSnowParticlePlayer->Shake();
}

void GiftItem::OnFallEnded() {
  if (!IsTransformed()) return;
  const int bounce = ++*_bounceAnimationCount % BounceAnimations;
  CurrentAnimator->Play(engine::Format("SnowGlobeBounceAnimation{0}", bounce + 1));
  CurrentSnowParticlePlayer->Shake();
}

void GiftItem::PlayWrongMove() {
  TransformingItem::PlayWrongMove();
  if (IsTransformed()) CurrentSnowParticlePlayer->Shake();
}

}  // namespace game
