// A button in front of a list. Touching it never scrolls the list.
#pragma once

#include "engine/fields.h"
#include "ui/sprite_button.h"

namespace game {

class NotScrollableSpriteButton : public SpriteButton {
 public:
  void Describe(engine::Fields& fields) override;
  void ButtonDown() override;
  void ButtonUp(bool validClick) override;
  void PerformAction() override;

  engine::Action OnClick;
};

}  // namespace game
