#include "items/fake_item.h"

#include "board/cell.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "items/can_cast_shadow_component.h"

namespace game {

static const engine::Register<FakeItem> registered{"FakeItem"};

void FakeItem::Describe(engine::Fields& fields) {
  Item::Describe(fields);
  fields("MasterItem", MasterItem);
}

void FakeItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  if (from == Direction::None && CurrentCell())
    from = CurrentCell()->GetDirectionTo(MasterItem->CurrentCell());
  MasterItem->InformToBeExplodedBySpecialItem(source, from);
}

bool FakeItem::TryExplode(bool forceSameFrame) {
  MasterItem->ToBeExplodedBy = std::exchange(ToBeExplodedBy, ExplodeReason::None);
  return MasterItem->TryExplode(forceSameFrame);
}

void FakeItem::MarkShouldExplodeAtLeast2() {
  if (auto* robust = dynamic_cast<ICanExplodeAtLeast2*>(MasterItem.Get()))
    robust->MarkShouldExplodeAtLeast2();
}

void FakeItem::CheckIfExtraExplodeNeeded() {
  if (auto* robust = dynamic_cast<ICanExplodeAtLeast2*>(MasterItem.Get()))
    robust->CheckIfExtraExplodeNeeded();
}

bool FakeItem::CanCastShadow() const {
  return MasterItem->CanCastShadow() && Host().Get<CanCastShadowComponent>();
}

}  // namespace game
