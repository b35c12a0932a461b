// What two disco balls and more become: the whole board goes, ring after ring.
#pragma once

#include <vector>

#include "items/combo_item.h"
#include "items/special_item.h"

namespace engine {
class Mesh;
}

namespace game {

// The room darkens around it, and lights up again where its rings have passed.
class DoubleDiscoBallItem : public SpecialItem, public IComboItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  ItemType GetItemType() const override { return ItemType::DoubleDiscoBall; }
  int GetScore() const override { return ComboMergeScores + 8000; }
  // It lies over the whole board.
  void ChangeSorting(Sorting sorting) override {}
  engine::Routine ExplodeCells() override;
  void AfterExplosion() override;

  // The darkness.
  engine::Link<engine::Mesh> BackgroundSprite;

 private:
  void HitRing(const std::vector<Cell*>& ring);
};

}  // namespace game
