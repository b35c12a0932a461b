// Ivy, which grows over a cell.
#pragma once

#include <vector>

#include "engine/tween.h"
#include "items/covering_item.h"

namespace engine {
class Animator;
}

namespace game {

// One hit takes it off, from beside it or on its cell; what it covers is safe from that hit. Pieces fall
// behind it.
class IvyItem : public CoveringItem {
 public:
  void Describe(engine::Fields& fields) override;

  ItemType GetItemType() const override { return ItemType::Ivy; }
  int GetScore() const override { return 500; }
  // A group can touch it with several cubes, but it is one hit.
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return !_isExploded; }
  bool TryExplode(bool forceSameFrame) override;

  Cell* GetMasterCell() const override { return _masterCell; }
  void SetMasterCell(Cell* cell) override { _masterCell = cell; }
  Item* GetSubItem() const override;

  // Chooses its look and its place among the others.
  void OnCellGridChange(TessaryGrid& grid) override;
  // It sways a little later the lower it hangs, so that a wave runs down the board.
  void UpdateOnFallBehind() override;
  void PlayWrongMove() override;

  engine::Link<engine::Animator> CurrentAnimator;
  // Neighbours wear different ones.
  std::vector<engine::Link<engine::Node>> Looks;
  // The upper edge of each look, for ivy that nothing lies above.
  std::vector<engine::Link<engine::Node>> TopSprites;

 private:
  Cell* _masterCell = nullptr;  // which owns it
  int _visualIndex = 0;
  bool _isExploded = false;
  engine::Tween _shake;
};

}  // namespace game
