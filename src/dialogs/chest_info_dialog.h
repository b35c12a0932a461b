// Tells the player what is still needed to open a chest on the map.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class ChestInfoDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;

  // Show the level at which the level chest opens, or the number of stars that fills the star chest.
  void SetTavoChestLevel(int currentChestLevel);
  void SetStarChestTargetCount(int count);

  engine::Link<engine::Label> MessageText;
};

}  // namespace game
