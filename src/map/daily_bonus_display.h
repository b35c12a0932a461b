// The icon of the daily bonus beside the map. Visible while a bonus is available.
#pragma once

#include "map/map_display.h"

namespace game {

class DailyBonusDisplay : public MapDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;

 private:
  void OnClick();
};

}  // namespace game
