// The special item created by a group of five or six cubes. Clears its row.
#pragma once

#include "items/special_item.h"

namespace game {

// A rocket whose two heads fly apart along the row and hit each cell that they pass. The vertical rocket
// derives from this class and clears its column. Both types of rocket are taken from object pools.
class HorizontalRocketItem : public SpecialItem {
 public:
  // Lets pieces fall while the rocket explodes in StartAutoExplode.
  void AllowBlockFalls() { _shouldBlockFalls = false; }

  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void AfterPoolInit() override;
  ItemType GetItemType() const override { return ItemType::Rocket; }
  int GetScore() const override { return 250; }
  bool ShouldRejectFallInside() const override { return false; }
  bool ShouldBlockFalls() const override { return _shouldBlockFalls; }
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  // Head1 flies to the left or down, Head2 to the right or up. During the explosion, they replace the resting
  // rocket.
  engine::Link<engine::Node> Head1, Head2;

 protected:
  virtual bool IsVertical() const { return false; }

 private:
  engine::Vec3 _head1Position{0, 0, 0}, _head2Position{0, 0, 0};  // positions at rest
  bool _shouldBlockFalls = true;
};

}  // namespace game
