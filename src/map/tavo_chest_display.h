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
  void UpdateDisplay() override;

  engine::Link<engine::Label> Level;  // the one that opens it
};

}  // namespace game
