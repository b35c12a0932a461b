// The special item created by a group of seven or eight cubes. Clears the cells around it.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "engine/hold.h"
#include "items/special_item.h"

namespace game {

// A bomb that hits all cells of a square at the same time. If it was set off by another bomb, it explodes
// slightly later. Comes from a pool.
class BombItem : public SpecialItem {
 public:
  void Describe(engine::Fields& fields) override;
  void AfterPoolInit() override;
  void OnCellChanged() override;
  void OnCellItemExploded() override;
  ItemType GetItemType() const override { return ItemType::Bomb; }
  int GetScore() const override { return 500; }
  bool CanCastShadow() const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  engine::Routine ExplodeCells() override;

  // The burning fuse, visible while nothing covers the bomb.
  engine::Link<engine::Node> Particle;

 protected:
  virtual void PlayExplodeParticle();
  // Returns the cells of a square around the bomb, which extends `size` cells to each side. Cells that would
  // be off the board are left out.
  CellList GetNeigbours(int size) const;
  // Hits all these cells in this frame and raises the score. Nothing falls into them while the returned holds
  // exist.
  [[nodiscard]] std::vector<engine::Hold> Blast(const CellList& cells);

 private:
  float _explodeDelay = 0;
};

}  // namespace game
