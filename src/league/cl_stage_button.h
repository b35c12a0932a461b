// Button on the map that opens the next stage of the league.
#pragma once

#include "map/level_button.h"

namespace game {

class CLStageButton : public LevelButton {
 public:
  std::string GetButtonText(int level) const override;
  void OnLevelButtonClick() override;
};

}  // namespace game
