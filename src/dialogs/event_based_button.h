// A silent button that stays as it is.
#pragma once

#include "dialogs/base_button.h"
#include "engine/fields.h"

namespace game {

class EventBasedButton : public BaseButton {
 public:
  void Describe(engine::Fields& fields) override;
  void PerformAction() override { OnClick(); }

  engine::Action OnClick;
};

}  // namespace game
