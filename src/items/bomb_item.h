// The special item of a group of seven or eight: clears the cells around it.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "engine/hold.h"
#include "items/special_item.h"

namespace game {

// Hits the square around it at once. One that another bomb has set off goes off a little later. Comes from a
// pool.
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

  // Its burning fuse, while nothing covers it.
  engine::Link<engine::Node> Particle;

 protected:
  virtual void PlayExplodeParticle();
  // The square that reaches so many cells to each side, as far as it lies on the board.
  CellList GetNeigbours(int size) const;
  // Hits all these cells in this frame and raises the score. They stay closed to falls while the holds are
  // kept.
  [[nodiscard]] std::vector<engine::Hold> Blast(const CellList& cells);

 private:
  float _explodeDelay = 0;
};

}  // namespace game
