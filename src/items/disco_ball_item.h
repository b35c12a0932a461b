// The special item of a group of nine and more.
#pragma once

#include <vector>

#include "items/special_item.h"

namespace game {

class ParticlePlayer;

// Sends a ray to every piece of its colour, then explodes them all at once. Comes from a pool.
class DiscoBallItem : public SpecialItem {
 public:
  // The colour that it acts on, and its looks. Configure sets both; without a colour it takes one of the
  // board's.
  MatchType EffectiveItemType = MatchType::None;
  void SetTintColor(MatchType color);

  void Describe(engine::Fields& fields) override;
  void Configure(const ItemDescription& description) override;
  void AfterPoolInit() override;
  void OnItemCreated(Level& level) override;
  void OnBeforeRemove() override;
  ItemType GetItemType() const override { return ItemType::DiscoBall; }
  int GetScore() const override { return 1000; }
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  void PlaySpecialItemCreationAnimation() override;
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

 protected:
  // What its combos do in their own way: the ray itself, its arrival at a piece, and the end of all rays.
  virtual void PlayRayParticle(ParticlePlayer& ray);
  virtual engine::Routine OnRayReached(engine::Ref<Cell> cell, engine::Ref<Item> item, engine::Tween flight,
                                       engine::Ref<ParticlePlayer> ray);
  virtual engine::Routine DoDiscoExpldoes(std::vector<engine::Ref<Cell>> targets);

  bool _raysEnded = false;
  int Score = 0;
};

}  // namespace game
