#include "items/can_cast_shadow_component.h"

#include "board/cell.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/item.h"

namespace game {

static const engine::Register<CanCastShadowComponent> registered{"CanCastShadowComponent"};

void CanCastShadowComponent::Describe(engine::Fields& fields) {
  fields("ShadowBehindReference", ShadowBehindReference);
  fields("ShadowSpriteRenderer", ShadowSpriteRenderer);
}

void CanCastShadowComponent::CastShadow() {
  ChangeSorting(Sorting::Of(ShadowBehindReference->Host()).Above(-1));
  ShadowSpriteRenderer->Host().SetActive(true);
}

void CanCastShadowComponent::HideShadow() { ShadowSpriteRenderer->Host().SetActive(false); }

void CanCastShadowComponent::ChangeSorting(Sorting sorting) { sorting.ApplyTo(ShadowSpriteRenderer->Host()); }

bool CanCastShadowComponent::CanCastShadow(const Cell& cell) {
  const Cell* below = cell.JustBelowCell;
  return cell.HasItem() && below && below->HasItem() && cell.CurrentItem()->CanCastShadow() &&
         below->CurrentItem()->CanShadowDrop();
}

void CanCastShadowComponent::CastShadowIfPossible(const Cell& cell) {
  if (!CanCastShadow(cell)) return;
  if (CanCastShadowComponent* shadow = cell.CurrentItem()->GetShadowCaster()) shadow->CastShadow();
}

void CanCastShadowComponent::UpdateShadow(const Cell& cell) {
  if (CanCastShadow(cell)) return CastShadowIfPossible(cell);
  CanCastShadowComponent* shadow = cell.HasItem() ? cell.CurrentItem()->GetShadowCaster() : nullptr;
  if (shadow) shadow->HideShadow();
}

void CanCastShadowComponent::HideShadowIfPossible(const Cell& cell) {
  const Cell* above = cell.JustAboveCell;
  CanCastShadowComponent* shadow =
      above && above->HasItem() ? above->CurrentItem()->GetShadowCaster() : nullptr;
  if (shadow) shadow->HideShadow();
}

}  // namespace game
