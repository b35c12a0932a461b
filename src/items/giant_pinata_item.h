// A giant piñata: an elephant on a rope, which covers two by two cells.
#pragma once

#include <vector>

#include "items/hit_sources.h"
#include "items/sprite_based_item.h"
#include "items/two_by_two.h"

namespace engine {
class Animator;
}

namespace game {

// A piñata that isn't hit when a group of cubes explodes next to it. It swings away from the first two hits
// and bursts at the third.
class GiantPinataItem : public TwoByTwo<SpriteBasedItem> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::GiantPinata; }
  int GetScore() const override { return 5000; }
  int GetLayerCount() const override { return HitsToBurst - _hitCount; }
  bool CanShadowDrop() const override { return true; }
  void InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) override;
  bool TryExplode(bool forceSameFrame) override;
  void RemoveAllLayers() override;
  void ExplodeByBlasterItem() override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override {}

  // The animator selects the clip by "DIRECTION" (0: hangs still, 1: up, 2: right, 3: down, 4: left) and
  // "STATE" (number of hits).
  engine::Link<engine::Animator> GiantPinataAnimator;
  engine::Link<engine::Sprite> DonkeyImage;
  // Effects of a hit, one for each direction of the swing.
  engine::Link<engine::Node> ToUpParticle, ToRightParticle, ToDownParticle, ToLeftParticle;
  engine::Link<ParticlePlayer> FinalParticle;

 private:
  static constexpr int HitsToBurst = 3;
  void Swing();
  void EnableAndPlay(engine::Node& particle);
  void ChangeImage();

  HitSources _sources;
  Direction _lastDirection = Direction::None;
  bool _isRepeatedHit = false;
  int _hitCount = 0;
};

}  // namespace game
