// The ink marker: full of its colour, it crosses out everything in front of it.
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

// Covers its own cell and the next one above or to the right, and points up, down, left or right. Full ones
// fire one after another.
class BlasterItem : public CollectorItem {
 public:
  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void SetCurrentCell(Cell* cell) override;
  void OnBeforeRemove() override;

  void OnItemCollectCompleted() override;
  // The cube slips in.
  void PlayCollectParticle();

  ItemType GetItemType() const override { return ItemType::Blaster; }
  bool CanBeEffectedByDiscoBall() const override { return false; }
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override { return _sorting; }
  void BringToFront() override;

  // Points up in its template.
  engine::Link<engine::Node> BlasterTransform;
  engine::Link<engine::Sprite> FillLayer;
  // Tail, nose and body.
  std::vector<engine::Link<engine::Sprite>> ColoredSpriteRenderers;
  engine::Link<engine::Effect> TrailParticles, CollectParticle, CollectHitParticle;
  // In the second cell.
  engine::Link<game::FakeItem> FakeItem;
  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  CollectorItems& Collectors() const override;

 private:
  void Place();
  void ChangeColor();
  void UpdateFill();
  engine::Routine StartExplodeAnimation();
  void PlayLaunch();
  engine::Sequence CreateAnimation();
  void CloseCell(Cell& cell);
  void ExplodeCell(Cell& cell);

  Direction _direction = Direction::Up;
  Sorting _sorting;
  engine::Tween _fillSequence;
  bool _areMoreToCome = false;
  // The cells in its way stay closed to falls until it has passed them all.
  std::vector<engine::Hold> _selectedCells;
  int ScoreGained = 0;
};

}  // namespace game
