#include "items/crate_item.h"

#include <string>

#include "board/item_description.h"
#include "engine/sprite.h"
#include "levels/item_catalogue.h"

namespace game {

static const engine::Register<CrateItem> registered{"CrateItem"};

void CrateItem::Configure(const ItemDescription& description) {
  LayerCount = std::max(VariantOf(ItemType::Crate, description.TiledEditorId) + 1, 1);
  ShowLayers();
}

void CrateItem::StartTranformationToNewLayer() {
  PlayAudio(1);
  PlayParticle(0);
  ShowLayers();
}

void CrateItem::ShowLayers() {
  CurrentSpriteRenderer->Picture = engine::Picture(PictureName() + std::to_string(LayerCount));
}

}  // namespace game
