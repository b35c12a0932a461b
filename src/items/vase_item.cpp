#include "items/vase_item.h"

#include "board/item_description.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "levels/item_catalogue.h"
#include "shell/log_manager.h"

namespace game {

static const engine::Register<VaseItem> registered{"VaseItem"};

void VaseItem::Describe(engine::Fields& fields) {
  TransformingItem::Describe(fields);
  fields("VaseReference", VaseReference);
}

void VaseItem::Configure(const ItemDescription& description) {
  const int variant = VariantOf(ItemType::Vase, description.TiledEditorId);
  if (variant >= 0)
    _currentMatchType = static_cast<MatchType>(variant);
  else
    LogManager::Error(LogTags::ItemPrefabLoader, "Cannot Initialize Vase item with type: {0}",
                      description.TiledEditorId);
  VaseReference->Picture = engine::Picture("items/vase_" + std::string(PictureColor(_currentMatchType)));
}

void VaseItem::StartTranformationToNewLayer() {
  PlayParticle(0, _currentMatchType);
  PlayAudio(0);
  PlayTransformation("VaseItemTransformAnimation");
}

}  // namespace game
