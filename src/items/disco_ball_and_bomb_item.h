// Combo that turns cubes of one colour into bombs.
#pragma once

#include "items/disco_ball_and_rocket_item.h"

namespace game {

// The combo of a disco ball and one or more bombs. Its rays turn cubes of the disco ball's colour into bombs.
class DiscoBallAndBombItem : public DiscoBallAndRocketItem {
 public:
  ItemType GetItemType() const override { return ItemType::DiscoBallAndBomb; }
  int GetScore() const override { return ComboMergeScores + 1500; }

 protected:
  SpecialItem* CreateSpecialItem(const Cell& cell) override;
  float Pause() const override { return 0.1f; }
};

}  // namespace game
