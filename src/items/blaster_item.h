// The blaster, drawn as an ink marker. When it has collected enough cubes, it clears everything in front of
// it.
#pragma once

#include <vector>

#include "engine/routine.h"
#include "engine/tween.h"
#include "items/collector_item.h"

namespace engine {
class Animator;
class Effect;
class Sprite;
}  // namespace engine

namespace game {

class FakeItem;

// A blaster that covers two cells: its own and the next one above or to the right. It points up, down, left
// or right. Blasters that have collected enough cubes fire one after another.
class BlasterItem : public CollectorItem {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void SetCurrentCell(Cell* cell) override;
  void OnBeforeRemove() override;

  void OnItemCollectCompleted() override;
  // Called by the animation clip when a cube enters the blaster.
  void PlayCollectParticle();

  ItemType GetItemType() const override { return ItemType::Blaster; }
  bool CanBeEffectedByDiscoBall() const override { return false; }
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override { return _sorting; }
  void BringToFront() override;

  // Marker that shows the direction of the blaster. Points up in the template.
  engine::Link<engine::Node> BlasterTransform;
  engine::Link<engine::Sprite> FillLayer;
  // Tail, nose and body of the marker that shows the blaster's direction, in this order.
  std::vector<engine::Link<engine::Sprite>> ColoredSpriteRenderers;
  engine::Link<engine::Effect> TrailParticles, CollectParticle, CollectHitParticle;
  // Represents the blaster in its second cell.
  engine::Link<game::FakeItem> FakeItem;
  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  CollectorItems& Collectors() const override;

 private:
  void ApplyDirection();
  void ChangeColor();
  void UpdateFill();
  engine::Routine StartExplodeAnimation();
  void PlayLaunch();
  engine::Sequence CreateAnimation();
  void LeaveCells();
  void BlockFallsInto(Cell& cell);
  void ExplodeCell(Cell& cell);
  void ExplodeItem(Item& item);

  Direction _direction = Direction::Up;
  Sorting _sorting;
  engine::Tween _fillSequence;
  bool _hasPendingCubes = false;
  // Holds that keep pieces from falling into the blaster's path until it has hit all cells there.
  std::vector<engine::Hold> _selectedCells;
  int ScoreGained = 0;
};

}  // namespace game
