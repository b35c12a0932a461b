// A button that lies over a list and never moves it.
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
