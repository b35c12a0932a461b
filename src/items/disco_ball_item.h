// The special item of a group of nine and more.
#pragma once

#include <vector>

#include "engine/hold.h"
#include "items/special_item.h"

namespace game {

// Sends a ray to every piece of its colour, then explodes them all at once. Comes from a pool.
class DiscoBallItem : public SpecialItem {
 public:
  // The colour that it acts on, and its looks. Configure sets both; without a colour it takes one of the
  // board's.
  MatchType EffectiveItemType = MatchType::None;
  void SetTintColor(MatchType color);

  void Configure(const ItemDescription& description) override;
  void AfterPoolInit() override;
  void OnBeforeRemove() override;
  ItemType GetItemType() const override { return ItemType::DiscoBall; }
  int GetScore() const override { return 1000; }
  bool CanCastShadow() const override { return true; }
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

 protected:
  // What its combos do in their own way. Whether a ray acts on the piece that it finds; it was sent to
  // another one if that has gone meanwhile.
  virtual bool CanTake(const Item& found, const Item* aimedAt) const { return &found == aimedAt; }
  // A ray has reached a piece: the movement lasts until all rays end.
  virtual engine::Tween OnRayReached(Cell& cell, Item& item);
  // All rays have ended.
  virtual engine::Routine DoDiscoExpldoes(std::vector<engine::Ref<Cell>> targets);

 private:
  std::vector<engine::Ref<Cell>> FindTargets() const;
  engine::Routine SendRay(engine::Ref<Cell> target);
  engine::Routine Die();

  bool _raysEnded = false;
  engine::Hold _fallBlocker, _mechanicAnimation;
};

}  // namespace game
