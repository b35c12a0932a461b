#include "items/giant_duck_item.h"

#include "items/can_cast_shadow_component.h"
#include "items/fireworks_controller.h"

namespace game {

static const engine::Register<GiantDuckItem> registered{"GiantDuckItem"};

void GiantDuckItem::OnItemCreated(Level& level) {
  TwoByTwo::OnItemCreated(level);
  FireworksController::Instance()->RegisterToy(*BottomRight);
}

// Updates both shadows: the duck casts one on each of the two pieces below it.
void GiantDuckItem::OnCellChanged() {
  TwoByTwo::OnCellChanged();
  BottomRight->OnCellChanged();
}

void GiantDuckItem::OnFallEnded() {
  TwoByTwo::OnFallEnded();
  CanCastShadowComponent::UpdateShadow(*BottomRight->CurrentCell());
}

// The duck can only fall if the next cells below its two columns are in the same row. Otherwise, it would be
// torn apart.
bool GiantDuckItem::CanFall() const {
  const Cell* left = CurrentCell()->FirstExistingBottomCell;
  const Cell* right = BottomRight->CurrentCell()->FirstExistingBottomCell;
  return left && right && left->Y == right->Y && !right->HasItem() && right->CanItemsFallInside();
}

bool GiantDuckItem::CanBeRescued() const {
  const Cell* left = CurrentCell();
  const Cell* right = BottomRight->CurrentCell();
  return left && right && (left->IsFloor || right->IsFloor) && !left->HasCellItem() && !right->HasCellItem();
}

CollectAnimation* GiantDuckItem::GetCollectItem() {
  return PrepareFlight(Host().WorldPosition() + engine::Vec3(0.5f, 0.4f, 0), {});
}

}  // namespace game
