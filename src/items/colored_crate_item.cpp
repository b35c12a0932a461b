#include "items/colored_crate_item.h"

#include <string>

#include "board/item_description.h"
#include "levels/item_catalogue.h"

namespace game {
namespace {

const engine::Register<ColoredCrateItem> registered{"ColoredCrateItem"};

constexpr int MaxLayers = 3;

}  // namespace

void ColoredCrateItem::Configure(const ItemDescription& description) {
  const int variant = VariantOf(ItemType::ColoredCrate, description.TiledEditorId);
  if (variant >= 0) {
    _matchType = static_cast<MatchType>(variant / MaxLayers);
    LayerCount = variant % MaxLayers + 1;
  }
  ShowLayers();
}

std::string ColoredCrateItem::PictureName() const {
  return "items/crate_" + std::string(PictureColor(_matchType)) + "_";
}

void ColoredCrateItem::StartTranformationToNewLayer() {
  PlayParticle(0, _matchType);
  ShowLayers();
}

}  // namespace game
