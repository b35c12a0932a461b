// The chest on the map that opens every ten levels.
#pragma once

#include "map/map_chest_display.h"

namespace engine {
class Label;
}

namespace game {

class TavoChestDisplay : public MapChestDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { UpdateDisplay(); }
  void UpdateDisplay() override { UpdateDisplayWithGlowAnimation(false); }
  // Updates the chest. If the last win has filled it, it opens with an animation, but stays closed until
  // `canAnimate` is true.
  void UpdateDisplayWithGlowAnimation(bool canAnimate);

  void OnClick() override;

  engine::Link<engine::Label> Level;  // level at which the chest opens
};

}  // namespace game
