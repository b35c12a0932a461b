// The chest that opens every ten levels.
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
  // A chest that the last win has just filled stays closed until it is opened with sparks.
  void UpdateDisplayWithGlowAnimation(bool animateWithParticle);

  void OnClick() override;

  engine::Link<engine::Label> Level;  // the one that opens it
};

}  // namespace game
