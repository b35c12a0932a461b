// The combo of two or more disco balls. Clears the whole board, ring by ring.
#pragma once

#include <vector>

#include "items/combo_item.h"
#include "items/special_item.h"

namespace engine {
class Mesh;
}

namespace game {

// A combo of two or more disco balls. It dims the screen, then clears the board in growing rings. The screen
// is bright again wherever the rings have passed.
class DoubleDiscoBallItem : public SpecialItem, public IComboItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  ItemType GetItemType() const override { return ItemType::DoubleDiscoBall; }
  int GetScore() const override { return ComboMergeScores + 8000; }
  // Does nothing: the combo is always drawn in front of the board.
  void ChangeSorting(Sorting sorting) override {}
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  // Overlay that dims the screen.
  engine::Link<engine::Mesh> BackgroundSprite;

 private:
  void HitRing(const std::vector<Cell*>& ring);
};

}  // namespace game
