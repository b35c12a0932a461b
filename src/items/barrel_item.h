// The barrel, of three layers, with a special item in it.
#pragma once

#include "engine/ease.h"
#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// Any group beside it takes a layer. The group of pieces that it was drawn from says what is in it; without
// one it is empty.
class BarrelItem : public LayeredItem {
 public:
  BarrelItem() { LayerCount = 3; }
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::Barrel; }
  int GetScore() const override { return 0; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  bool CanCastShadow() const override { return true; }
  Item* ExtractSubItem() override;
  FireworksPriority GetFireworksPriority() override { return FireworksPriority::P1; }
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1); }

  engine::Link<engine::Animator> CurrentAnimator;
  // How the special item grows when it comes out.
  engine::Curve AnimCurve;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  GroupId _groupId = GroupId::None;
};

}  // namespace game
