#include "items/honey_item.h"

#include "engine/sprite.h"
#include "items/item_resources.h"

namespace game {

static const engine::Register<HoneyItem> registered{"HoneyItem"};

void HoneyItem::StartTranformationToNewLayer() {
  PlayParticle(0);
  PlayAudio(0);
  if (Resources && !Resources->Sprites.empty()) CurrentSpriteRenderer->Picture = Resources->Sprites[0];
  PlayTransformation("HoneyItemAnimation");
}

}  // namespace game
