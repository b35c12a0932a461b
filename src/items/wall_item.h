// One cell of a brick wall.
#pragma once

#include <string>
#include <vector>

#include "engine/routine.h"
#include "items/collector_item.h"
#include "items/item_abilities.h"

namespace engine {
class Animator;
class Effect;
class Sprite;
}  // namespace engine

namespace game {

class BitmapNumberDisplay;
class WallEffect;

// Hides the piece of its cell, or stands on an empty one. The pieces of a group that touch each other are one
// wall. The first of them, their master, carries the fireworks, which take in the cubes; when they go off,
// the whole wall is gone and everything behind it is free.
class WallItem : public CollectorItem, public IHoldsItem {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void SetInnerItem(Item& item) override;
  void OnBoardBuilt() override;

  void OnItemCollectCompleted() override;

  ItemType GetItemType() const override { return ItemType::Wall; }
  bool CanBeTapped() const override { return false; }
  bool BoosterAnvilCanBeUsed() const override { return false; }
  bool BoosterBoxingGloveCanBeUsed() const override { return false; }
  bool CanShadowDrop() const override { return true; }
  void PlayWrongMove() override {}
  Item* GetSubItem() const override { return _innerItem.Get(); }
  Item* ExtractSubItem() override;
  void PlayExplodeAudio() override { PlayAudio(2); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(0); }
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override { return _sorting; }

  // The pieces with this name belong together.
  std::string Group;

  // The bricks, and what joins them to the bricks below.
  engine::Link<engine::Sprite> WallSpriteRenderer, JointSpriteRenderer, JointCornerSpriteRenderer;
  std::vector<engine::Link<WallEffect>> WallEffects;
  // The fireworks: CollectTarget, which only the master shows.
  engine::Link<engine::Animator> CollectAnimator;
  engine::Link<engine::Sprite> DynamiteRibbonSpriteRenderer, DynamiteDialSpriteRenderer;
  engine::Link<BitmapNumberDisplay> CurrentBitmapNumberDisplay;
  std::vector<engine::Link<engine::Node>> SparksSmall, SparksBig;
  engine::Link<engine::Effect> HitParticle;

 protected:
  CollectorItems& Collectors() const override;

 private:
  void LinkNeighbours(Cell& cell);
  void PlaceFireworks();
  void UpdateSprites();
  void UpdateCollectTargetCount();
  void PlayHit();
  engine::Routine StopHit();
  engine::Routine ExplodeWall();
  void Blow();
  void Explode();

  engine::Ref<WallItem> _master;
  std::vector<engine::Ref<WallItem>> _pieces;  // of the master: all, itself first
  engine::Ref<Item> _innerItem;
  Sorting _sorting;
  int _upperRow = 0;  // of the master: the highest row of the wall
  float _dynamiteScale = 1;
  engine::Vec2 _dynamiteOffset{0, 0};
};

}  // namespace game
