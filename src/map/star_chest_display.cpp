#include "map/star_chest_display.h"

#include <algorithm>

#include "data/chest_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "dialogs/chest_info_dialog.h"
#include "dialogs/star_chest_dialog.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/visual_tweens.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<StarChestDisplay> registered{"StarChestDisplay"};

constexpr int FullStarCount = ChestHelper::StarChestCollectCount;

int StarsInChest() {
  return std::min(InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Stars), FullStarCount);
}

}  // namespace

void StarChestDisplay::Describe(engine::Fields& fields) {
  MapChestDisplay::Describe(fields);
  fields("CollectedStarCount", CollectedStarCount);
  fields("StarBar", StarBar);
  fields("FlashSprite", FlashSprite);
  fields("StarHitParticle", StarHitParticle);
  fields("StarBarWidth", StarBarWidth);
}

void StarChestDisplay::OnStart() {
  if (ChestHelper::Instance()->StarChestAvailable())
    UpdateDisplay();
  else
    Host().SetActive(false);
}

void StarChestDisplay::UpdateDisplay() {
  _starCount = StarsInChest();
  if (!ChestHelper::Instance()->StarChestAvailable()) return;
  // The chest stays closed as long as stars of the last win wait for their flight.
  const bool areStarsWaiting = ChestHelper::Instance()->StarCollectCount != 0;
  const bool isFull = _starCount == FullStarCount && !areStarsWaiting;
  if (isFull) _flyingStars = 0;
  SetState(isFull ? MapChestState::Open : MapChestState::Collect);
  ShowStars(_starCount - _flyingStars);
}

void StarChestDisplay::OnClick() {
  DialogManager& dialogs = *DialogManager::Instance();
  _flyingStars = 0;  // from the player's tap on, all stars count
  if (StarsInChest() < FullStarCount) {
    if (auto* info = dialogs.ShowDialog<ChestInfoDialog>("StarChestInfoDialog"))
      info->SetStarChestTargetCount(FullStarCount);
    return UpdateDisplay();
  }
  if (auto* chest = dialogs.ShowDialog<StarChestDialog>("StarChestDialog"))
    chest->OnChestClaimed = [icon = engine::Ref(this)] {
      if (icon) icon->UpdateDisplay();
    };
}

void StarChestDisplay::DecreaseStarCount(int starCollectCount) {
  _flyingStars = starCollectCount;
  ShowStars(_starCount - _flyingStars);
}

void StarChestDisplay::IncreaseStarCount(bool shouldUpdateState) {
  _flyingStars = std::max(_flyingStars - 1, 0);
  const int landedStars = _starCount - _flyingStars;
  ShowStars(landedStars);
  PlayHitEffect();
  if (landedStars < FullStarCount || !shouldUpdateState) return;
  SetState(MapChestState::Open);
  OpenParticle->Play();
}

void StarChestDisplay::PlayHitEffect() {
  StarHitParticle->Play();
  engine::KillTweens(*FlashSprite);
  FlashSprite->Color.A = 0.4f;
  engine::FadeTo(*FlashSprite, 0, 0.3f);
  Glow(false);
  engine::KillTweens(Host(), true);
  engine::PunchScale(Host(), engine::Vec3(-0.03f), 0.15f, 2);
}

// Shows the number of stars as text and as a bar. The bar has round ends, so it must be at least as wide as
// it is tall, even with a single star.
void StarChestDisplay::ShowStars(int count) {
  CollectedStarCount->SetText(engine::Format("{0}/{1}", count, FullStarCount));
  StarBar->Size.x =
      count > 0 ? std::max(StarBarWidth * float(count) / float(FullStarCount), StarBar->Size.y) : 0;
  StarBar->Host().SetPosition(engine::Vec2((StarBar->Size.x - StarBarWidth) / 2, 0));
}

}  // namespace game
