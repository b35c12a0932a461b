#include "items/transforming_item.h"

#include "board/cell.h"
#include "engine/animator.h"
#include "engine/fields.h"

namespace game {

void TransformingItem::Describe(engine::Fields& fields) {
  LayeredItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

void TransformingItem::OnCreated() {
  CurrentAnimator->Completed.Subscribe(*this, [this](const engine::Clip&) { SendToBack(); });
}

void TransformingItem::PlayTransformation(std::string_view clip) {
  BringToFront();
  CurrentAnimator->Play(clip);
}

Sorting TransformingItem::GetTopmostSorting() const {
  const Cell* cell = CurrentCell();
  return {engine::Layer::Mechanics, 1310 - 10 * (cell ? cell->Y : 1)};
}

void TransformingItem::ChangeSorting(Sorting sorting) {
  if (!_isInFront) LayeredItem::ChangeSorting(sorting);
}

void TransformingItem::BringToFront() {
  ChangeSorting(GetFrontSorting());
  _isInFront = true;
}

void TransformingItem::SendToBack() {
  if (std::exchange(_isInFront, false)) OnCellChanged();
}

}  // namespace game
