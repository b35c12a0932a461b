#include "ui/base_button.h"

#include "engine/fields.h"

namespace game {

void BaseButton::Describe(engine::Fields& fields) { fields("CanBeClicked", CanBeClicked); }

void BaseButton::ButtonUp(bool validClick) {
  if (CanBeClicked && validClick) PerformAction();
}

}  // namespace game
