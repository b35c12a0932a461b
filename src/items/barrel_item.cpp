#include "items/barrel_item.h"

#include "board/item_description.h"
#include "board/item_group.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/item_resources.h"
#include "items/special_item.h"

namespace game {
namespace {

const engine::Register<BarrelItem> registered{"BarrelItem"};

constexpr float GrowSeconds = 0.4f;

}  // namespace

void BarrelItem::Describe(engine::Fields& fields) {
  LayeredItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("AnimCurve", AnimCurve);
}

void BarrelItem::Configure(const ItemDescription& description) { _groupId = description.GroupId; }

// Called when the barrel has lost a layer. Shows the picture of the layers that are left.
void BarrelItem::StartTranformationToNewLayer() {
  PlayAudio(0);
  PlayParticle(0);
  CurrentAnimator->Play("Barrel2-1");
  const size_t picture = size_t(LayerCount - 1);
  if (Resources && picture < Resources->Sprites.size())
    CurrentSpriteRenderer->Picture = Resources->Sprites[picture];
}

Item* BarrelItem::ExtractSubItem() {
  const ItemGroup* group = CurrentLevel->CurrentItemGroups->Find(_groupId);
  if (!group) return nullptr;
  SpecialItem* item = CurrentLevel->CurrentLevelBuilder->CreateSpecialItemWithoutCell(
      group->GetRandomBarrelItemType(), MatchType::None, Host().WorldPosition());
  if (!item) return nullptr;
  item->Host().SetScale(0.5f);
  engine::ScaleTo(item->Host(), 1, GrowSeconds).SetEase(AnimCurve);
  return item;
}

}  // namespace game
