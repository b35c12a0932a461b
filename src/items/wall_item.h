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

// One cell of a wall. Hides the piece in this cell, if there is one. Adjacent cells with the same Group form
// one wall. The first of them is the master and shows the fireworks, to which the collected cubes fly. When
// enough cubes have arrived, the fireworks explode. The whole wall then disappears and releases everything
// behind it.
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

  // Name of the wall. Pieces with the same name belong together.
  std::string Group;

  // The bricks, and the joints to the bricks below.
  engine::Link<engine::Sprite> WallSpriteRenderer, JointSpriteRenderer, JointCornerSpriteRenderer;
  std::vector<engine::Link<WallEffect>> WallEffects;
  // Parts of the fireworks in the middle of the wall. Only the piece in the wall's first cell shows them.
  // They are attached to CollectTarget or to nodes below it.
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
  bool IsConnected(Direction side) const;
  void UpdateSprites();
  void UpdateJoints(bool hasLeftNeighbour, bool hasRightNeighbour);
  void UpdateCollectTargetCount();
  void PlayHit();
  engine::Routine StopHitLater();
  engine::Routine ExplodeWall();
  void DestroyWall();
  void Explode();

  engine::Ref<WallItem> _master;
  std::vector<engine::Ref<WallItem>> _pieces;  // starting with the master; filled only in the master
  engine::Ref<Item> _innerItem;
  Sorting _sorting;
  int _topRow = 0;  // highest row of the wall; set only in the master
  float _dynamiteScale = 1;
  engine::Vec2 _dynamiteOffset{0, 0};
};

}  // namespace game
