// A button that makes no sound and doesn't change when pressed.
#pragma once

#include "engine/fields.h"
#include "ui/base_button.h"

namespace game {

class EventBasedButton : public BaseButton {
 public:
  void Describe(engine::Fields& fields) override;
  void PerformAction() override { OnClick(); }

  engine::Action OnClick;
};

}  // namespace game
