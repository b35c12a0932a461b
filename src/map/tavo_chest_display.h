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
  // Updates the chest. If the last win has filled it, the chest only opens if `animateWithParticle` is true,
  // and then emits sparks.
  void UpdateDisplayWithGlowAnimation(bool animateWithParticle);

  void OnClick() override;

  engine::Link<engine::Label> Level;  // level at which the chest opens
};

}  // namespace game
