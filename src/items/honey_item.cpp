#include "items/honey_item.h"

#include "board/cell.h"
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

Sorting HoneyItem::GetFrontSorting() const {
  const Cell* cell = CurrentCell();
  return {engine::Layer::Mechanics, 1310 - (cell ? 10 * cell->Y : 10)};
}

}  // namespace game
