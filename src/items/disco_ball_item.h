// The special item created by a group of nine or more cubes.
#pragma once

#include <vector>

#include "engine/hold.h"
#include "items/special_item.h"

namespace game {

// A disco ball. It sends rays to the uncovered cubes of its colour, then explodes all these cubes at the same
// time. Comes from a pool.
class DiscoBallItem : public SpecialItem {
 public:
  // Colour of the cubes that the disco ball targets. SetTintColor changes this colour and the picture.
  MatchType EffectiveItemType = MatchType::None;
  void SetTintColor(MatchType color);

  // Sets the colour. If the description has none, chooses one of the level's cube colours at random.
  void Configure(const ItemDescription& description) override;
  void AfterPoolInit() override;
  void OnBeforeRemove() override;
  ItemType GetItemType() const override { return ItemType::DiscoBall; }
  int GetScore() const override { return 1000; }
  bool CanCastShadow() const override { return true; }
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

 protected:
  // Returns whether a ray affects `currentItem`, the piece that is now in the target cell. `originalItem`:
  // piece that was there when the ray was sent, or null if it is gone.
  virtual bool CanAffect(const Item& currentItem, const Item* originalItem) const {
    return &currentItem == originalItem;
  }
  // Called when a ray has reached a piece. Returns the animation of the piece, which runs until all rays have
  // ended.
  virtual engine::Tween OnRayReached(Cell& cell, Item& item);
  // Explodes the targets. Called when all rays have ended.
  virtual engine::Routine DoDiscoExpldoes(std::vector<engine::Ref<Cell>> targets);

 private:
  std::vector<engine::Ref<Cell>> FindAndMarkTargets() const;
  engine::Routine SendRay(engine::Ref<Cell> target);
  engine::Routine Die();

  bool _raysEnded = false;
  engine::Hold _fallBlocker, _mechanicAnimation;
};

}  // namespace game
