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
  // If the last win has just filled the chest, the chest stays closed until this function is called with
  // true, which opens it with sparks.
  void UpdateDisplayWithGlowAnimation(bool animateWithParticle);

  void OnClick() override;

  engine::Link<engine::Label> Level;  // level that opens the chest
};

}  // namespace game
