#include "items/watermelon_item.h"

#include "engine/animator.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<WatermelonItem> registered{"WatermelonItem"};

// Time until the melon is at its flattest and the rind bursts, in seconds.
constexpr float BurstDelay = 0.04f;

}  // namespace

void WatermelonItem::Describe(engine::Fields& fields) {
  LayeredItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

void WatermelonItem::StartTranformationToNewLayer() {
  const bool isFirstHit = LayerCount == 2;
  PlayAudio(0);
  CurrentAnimator->Play(isFirstHit ? "Watermelon3-2" : "Watermelon2-1");
  engine::CallLater(*this, BurstDelay, [this, isFirstHit] { PlayParticle(isFirstHit ? 0 : 1); });
}

}  // namespace game
