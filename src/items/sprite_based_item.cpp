#include "items/sprite_based_item.h"

#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {

void SpriteBasedItem::Describe(engine::Fields& fields) {
  Item::Describe(fields);
  fields("CurrentSpriteRenderer", CurrentSpriteRenderer);
}

void SpriteBasedItem::ChangeSorting(Sorting sorting) { sorting.ApplyTo(CurrentSpriteRenderer->Host()); }

Sorting SpriteBasedItem::GetSorting() const { return Sorting::Of(CurrentSpriteRenderer->Host()); }

}  // namespace game
