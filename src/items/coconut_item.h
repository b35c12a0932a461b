// A coconut that has to be cracked before it can be broken.
#pragma once

#include "items/transforming_item.h"

namespace game {

// A coconut that groups of cubes can't crack. Special items, boosters and fireworks rockets can. After that,
// any group next to the coconut breaks it. Two hits in the same frame first crack it, then break it.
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
