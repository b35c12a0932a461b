// Placeholder that lets a large piece occupy more than one cell.
#pragma once

#include "items/item.h"
#include "items/item_abilities.h"

namespace game {

// An invisible placeholder in an additional cell of a piece that covers several cells. It forwards hits and
// queries to the piece, so that the board finds the piece in each of its cells. In the template, the
// placeholder is a child of the piece.
class FakeItem : public Item, public ICanExplodeAtLeast2 {
 public:
  void Describe(engine::Fields& fields) override;

  ItemType GetItemType() const override { return MasterItem->GetItemType(); }
  int GetLayerCount() const override { return MasterItem->GetLayerCount(); }
  bool CanFall() const override { return false; }  // the piece moves its placeholders

  bool CanBeTapped() const override { return MasterItem->CanBeTapped(); }
  bool CanBeInsideBubble() const override { return MasterItem->CanBeInsideBubble(); }
  bool CanBeEffectedByDiscoBall() const override { return MasterItem->CanBeEffectedByDiscoBall(); }
  bool CanBeExplodedBySpecialItem() const override { return MasterItem->CanBeExplodedBySpecialItem(); }
  bool CanBeExplodedByBooster() const override { return MasterItem->CanBeExplodedByBooster(); }
  bool BoosterAnvilCanBeUsed() const override { return MasterItem->BoosterAnvilCanBeUsed(); }
  bool BoosterBoxingGloveCanBeUsed() const override { return MasterItem->BoosterBoxingGloveCanBeUsed(); }
  bool BoosterHammerCanBeUsed() const override { return MasterItem->BoosterHammerCanBeUsed(); }

  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return MasterItem->CanExplodeDueToExplodeInNeigbour(sourceType);
  }
  void InformToBeExplodedByMatch(MatchType color) override { MasterItem->InformToBeExplodedByMatch(color); }
  // Forwards the hit to MasterItem. If the hit has no direction, it counts as coming from the side of
  // MasterItem on which this placeholder lies.
  void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) override;
  bool TryExplode(bool forceSameFrame) override;
  void ExplodeByBlasterItem() override { MasterItem->ExplodeByBlasterItem(); }
  void MarkShouldExplodeAtLeast2() override;
  void CheckIfExtraExplodeNeeded() override;

  int GetScore() const override { return MasterItem->GetScore(); }
  bool CanRaiseScore() const override { return MasterItem->CanRaiseScore(); }
  void PreventRaiseScore() override { MasterItem->PreventRaiseScore(); }
  void AllowRaiseScore() override { MasterItem->AllowRaiseScore(); }
  bool CanGenerateScoreOnEachTryExplode() const override {
    return MasterItem->CanGenerateScoreOnEachTryExplode();
  }
  bool CanGenerateScoreThisTurn() const override { return MasterItem->CanGenerateScoreThisTurn(); }

  void StartExplode() override { MasterItem->StartExplode(); }
  bool CanBeCollectedWithAnimation() const override { return MasterItem->CanBeCollectedWithAnimation(); }
  void StartCollect() override { MasterItem->StartCollect(); }

  void ChangeSorting(Sorting sorting) override {}
  Sorting GetSorting() const override { return MasterItem->GetSorting(); }
  void PlayWrongMove() override { MasterItem->PlayWrongMove(); }
  // Whether the placeholder casts a shadow of its own. Wide pieces need this, because they cast shadows on
  // two pieces below.
  bool CanCastShadow() const override;
  bool CanShadowDrop() const override { return MasterItem->CanShadowDrop(); }

  int& IncomingFireworksRocketCount() override { return MasterItem->IncomingFireworksRocketCount(); }
  FireworksPriority GetFireworksPriority() override { return MasterItem->GetFireworksPriority(); }
  Item* GetFireworksTarget() override { return MasterItem->GetFireworksTarget(); }
  engine::Vec3 GetFireworksPositionOffset() const override {
    return MasterItem->GetFireworksPositionOffset();
  }

  // The large piece that this placeholder belongs to. The piece itself is in the lower left cell of the area
  // that it covers.
  engine::Link<Item> MasterItem;
};

}  // namespace game
