// The coconut.
#pragma once

#include "items/transforming_item.h"

namespace game {

// Only special items and boosters crack it; then any group beside it breaks it. Two hits in one frame do
// both.
class CoconutItem : public TransformingItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Coconut; }
  int GetScore() const override { return 1000; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return IsTransformed(); }
  bool CanCastShadow() const override { return true; }
  // It cracks when the hit can be seen to reach it.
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
