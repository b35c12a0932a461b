// A button that acts as soon as it is touched.
#pragma once

#include "engine/fields.h"
#include "ui/base_button.h"

namespace game {

class EventBasedTouch : public BaseButton {
 public:
  void Describe(engine::Fields& fields) override;
  void ButtonDown() override {
    if (CanBeClicked) PerformAction();
  }
  void ButtonUp(bool validClick) override {}
  void PerformAction() override { OnClick(); }

  engine::Action OnClick;
};

}  // namespace game
