#include "items/colored_balloon_item.h"

#include <string>

#include "board/item_description.h"
#include "engine/sprite.h"
#include "levels/item_catalogue.h"
#include "shell/log_manager.h"

namespace game {

static const engine::Register<ColoredBalloonItem> registered{"ColoredBalloonItem"};

void ColoredBalloonItem::Configure(const ItemDescription& description) {
  const int variant = VariantOf(ItemType::ColoredBalloon, description.TiledEditorId);
  if (variant >= 0)
    _currentMatchType = static_cast<MatchType>(variant);
  else
    LogManager::Error(LogTags::ColoredBalloonItem, "Cannot Initialize Colored Balloon item with type: {0}",
                      description.TiledEditorId);
  CurrentSpriteRenderer->Picture =
      engine::Picture("items/balloon_" + std::string(PictureColor(_currentMatchType)));
}

}  // namespace game
