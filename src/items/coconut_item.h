// A coconut that takes two hits. Groups of cubes can only deal the second one.
#pragma once

#include "items/transforming_item.h"

namespace game {

// A coconut that is cracked by the first hit and destroyed by the second. Special items, boosters and
// fireworks rockets can crack it, but groups of cubes can't. Once it is cracked, a group that explodes next
// to it can destroy it, too. Two hits in the same frame both count.
class CoconutItem : public TransformingItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Coconut; }
  int GetScore() const override { return 1000; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return IsTransformed(); }
  bool CanCastShadow() const override { return true; }
  // Chooses the clip and its delay, so that the coconut cracks when the hit visibly reaches it.
  void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) override;
  bool TryExplode(bool forceSameFrame) override { return TransformingItem::TryExplode(true); }
  void PlayWrongMove() override;

  // The coconut without its shadow.
  engine::Link<engine::Node> PositionFixer;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  float _delayTime = 0;
  bool _playVerticalDropAnimation = false;
};

}  // namespace game
