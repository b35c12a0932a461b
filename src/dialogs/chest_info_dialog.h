// A chest on the map that can't be opened yet: what it waits for.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class ChestInfoDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;

  // The level that opens the level chest, or the stars that fill the star chest.
  void SetTavoChestLevel(int currentChestLevel);
  void SetStarChestTargetCount(int count);

  engine::Link<engine::Label> MessageText;
};

}  // namespace game
