#include "items/oyster_item.h"

#include "engine/loop.h"

namespace game {

static const engine::Register<OysterItem> registered{"OysterItem"};

bool OysterItem::CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const {
  return LatestExplode != engine::Loop::CurrentFrame();
}

void OysterItem::StartTranformationToNewLayer() {
  PlayTransformation("OysterOpenAnimation");
  PlayParticleOnItem(0);
  PlayAudio(0);
}

void OysterItem::Hide() {
  PlayTransformation("OysterCloseAnimation");
  PlayParticleOnItem(1);
}

void OysterItem::PlayExplodeAudio() {
  Item::PlayExplodeAudio();
  PlayAudio(1);
}

}  // namespace game
