#include "items/diamond_item.h"

#include "board/cell.h"
#include "board/item_description.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "levels/tiled_editor_id.h"

namespace game {

static const engine::Register<DiamondItem> registered{"DiamondItem"};

void DiamondItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

void DiamondItem::Configure(const ItemDescription& description) {
  _canBeExploded = description.TiledEditorId == TiledEditorId::DiamondOpen;
  PlayDoorAnimation(1);
}

// --- Doors ---

// Opens or closes the doors of the diamond's case at the end of a turn. They don't move while something
// covers the cell, nor in the frame in which the diamond is released from a cage or wall.
void DiamondItem::ExplosionOccured(int movesLeft) {
  const Cell* cell = CurrentCell();
  if (!cell || cell->HasCellItem() || MasterItemExplode == engine::Loop::CurrentFrame()) return;
  _canBeExploded = !_canBeExploded;
  PlayAudio(0);
  PlayDoorAnimation(0);
}

void DiamondItem::PlayDoorAnimation(float startFraction) {
  CurrentAnimator->Play(_canBeExploded ? "DiamondOpenAnimation" : "DiamondCloseAnimation", startFraction);
}

// Draws the diamond in front of the piece to the right, because the open doors of its case overlap that
// piece.
void DiamondItem::ChangeSorting(Sorting sorting) {
  SpriteBasedItem::ChangeSorting(sorting.Above(CurrentCell() ? 10 - CurrentCell()->X : 0));
}

// --- Hits ---

bool DiamondItem::TryExplode(bool forceSameFrame) {
  const ExplodeReason reason = std::exchange(ToBeExplodedBy, ExplodeReason::None);
  return !AlreadyHit(forceSameFrame) && (_canBeExploded || IsBooster(reason));
}

void DiamondItem::ExplodeByBlasterItem() {
  _canBeExploded = true;
  SpriteBasedItem::ExplodeByBlasterItem();
}

}  // namespace game
