// The special item of a group of five or six: clears its row.
#pragma once

#include "items/special_item.h"

namespace game {

// Two heads fly apart along the row and hit each cell that they pass. The vertical rocket derives from it and
// clears its column. Both come from pools.
class HorizontalRocketItem : public SpecialItem {
 public:
  static constexpr float ExplodeTime = 0.07f;  // seconds for each cell of flight
  static constexpr float Offset = 0.8f;        // how far the heads are behind their hits, in cells

  // Falls go on while it explodes by itself.
  void AllowBlockFalls() { RejectFallsInside = false; }
  // Shows flying heads in place of the resting rocket, with or without their trails.
  void SwitchToUseMode(bool head1, bool head2, bool trail1, bool trail2);
  // Removes it a second later.
  engine::Routine Die();

  void Describe(engine::Fields& fields) override;
  void AfterPoolInit() override;
  void OnBeforeRemove() override;
  ItemType GetItemType() const override { return ItemType::Rocket; }
  int GetScore() const override { return 250; }
  bool ShouldRejectFallInside() const override { return false; }
  bool ShouldBlockFalls() const override { return RejectFallsInside; }
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  engine::Link<engine::Node> ExplodeAnimation;
  // Fly towards lower columns and rows, and towards higher ones.
  engine::Link<engine::Node> Head1, Head2;

 protected:
  bool RejectFallsInside = true;
  int ScoreGained = 0;
};

}  // namespace game
