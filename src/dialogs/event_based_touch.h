// Acts as soon as it is touched.
#pragma once

#include "dialogs/base_button.h"
#include "engine/fields.h"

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
