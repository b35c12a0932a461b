// A barrel with three layers and a special item inside.
#pragma once

#include "engine/ease.h"
#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// A barrel that loses a layer whenever a group of cubes explodes next to it. The special item inside is
// chosen at random from the barrel's ItemGroup. Without an ItemGroup, the barrel is empty.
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
  // Easing curve with which the special item grows when it comes out.
  engine::Curve AnimCurve;

 protected:
  void StartTranformationToNewLayer() override;

 private:
  GroupId _groupId = GroupId::None;
};

}  // namespace game
