#include "items/penguin_item.h"

#include "engine/sprite.h"
#include "items/item_resources.h"
#include "play/collect_animation.h"

namespace game {

static const engine::Register<PenguinItem> registered{"PenguinItem"};

void PenguinItem::StartTranformationToNewLayer() {
  const auto cracks = size_t(4 - LayerCount);
  CurrentSpriteRenderer->Picture = Resources->Sprites[cracks];
  PlayParticleOnItem(cracks - 1);
  PlayAudio(cracks == 1 ? 0 : 1);
}

CollectAnimation* PenguinItem::GetCollectItem() {
  CollectAnimation* flight = PrepareFlight(Host().WorldPosition(), {}, Resources->Animators[0]);
  flight->Host().SetScale(0.8f);  // same size as in the ice
  return flight;
}

}  // namespace game
