#include "items/cage_item.h"

#include "engine/loop.h"
#include "items/can_cast_shadow_component.h"

namespace game {
namespace {

const engine::Register<CageItem> registered{"CageItem"};

constexpr float InnerScale = 0.9f, GrowSeconds = 0.15f;
constexpr int BarsOrder = 20;

}  // namespace

void CageItem::SetInnerItem(Item& item) {
  _innerItem = item;
  item.Host().SetScale(InnerScale);
  if (CanCastShadowComponent* shadow = item.GetShadowCaster()) shadow->HideShadow();
}

Item* CageItem::ExtractSubItem() {
  Item* item = _innerItem.Get();
  if (!item) return nullptr;
  _innerItem = nullptr;
  StopOtherAnimations();  // otherwise a running wobble would leave the piece tilted
  engine::ScaleTo(item->Host(), 1, GrowSeconds).SetEase(engine::Ease::OutBack);
  item->MasterItemExplode = engine::Loop::CurrentFrame();  // protects it from groups in this frame
  return item;
}

void CageItem::ChangeSorting(Sorting sorting) {
  CoveringItem::ChangeSorting(sorting.Above(BarsOrder));
  if (!_innerItem) return;
  _innerItem->ChangeSorting(sorting);
  // Saucers and hats add an offset, because they are drawn in front of their row. In a cage, they must stay
  // behind the bars, so the offset is subtracted again.
  const int offset = _innerItem->GetSorting().Order - sorting.Order;
  if (offset > 0) _innerItem->ChangeSorting(sorting.Above(-offset));
}

void CageItem::UpdateView() {
  if (_innerItem) _innerItem->UpdateView();
}

void CageItem::ExplodeByBlasterItem() {
  const engine::Ref<Item> inner = _innerItem;
  CoveringItem::ExplodeByBlasterItem();
  if (!inner || !inner->CurrentCell()) return;
  inner->PreventRaiseScore();
  inner->ExplodeByBlasterItem();
}

}  // namespace game
