// Ivy, which grows over a cell.
#pragma once

#include <vector>

#include "engine/tween.h"
#include "items/covering_item.h"

namespace engine {
class Animator;
}

namespace game {

// Ivy that covers a cell. A hit on the cell, or a group next to it, removes the ivy without affecting the
// piece behind it. That piece can still fall, and others can fall into its place.
class IvyItem : public CoveringItem {
 public:
  void Describe(engine::Fields& fields) override;

  ItemType GetItemType() const override { return ItemType::Ivy; }
  int GetScore() const override { return 500; }
  // Whether a group can hit the ivy. False after the first hit, so that a group with several cubes next to
  // the ivy counts as one hit.
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return !_isExploded; }
  bool TryExplode(bool forceSameFrame) override;

  Cell* GetMasterCell() const override { return _masterCell; }
  void SetMasterCell(Cell* cell) override { _masterCell = cell; }
  Item* GetSubItem() const override;

  // Chooses the look and the drawing order.
  void OnCellGridChange(TessaryGrid& grid) override;
  // Makes the ivy sway. Lower rows start a little later, so that a wave runs down the board.
  void UpdateOnFallBehind() override;
  void PlayWrongMove() override;

  engine::Link<engine::Animator> CurrentAnimator;
  // Two versions of the ivy; neighbours show different ones.
  std::vector<engine::Link<engine::Node>> Looks;
  // Upper edge of the ivy for each of the Looks, shown if there is no cell above the ivy.
  std::vector<engine::Link<engine::Node>> TopSprites;

 private:
  Cell* _masterCell = nullptr;  // cell that the ivy covers
  int _visualIndex = 0;
  bool _isExploded = false;
  engine::Tween _shake;
};

}  // namespace game
