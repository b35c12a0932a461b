#include "ui/event_based_button.h"

namespace game {
namespace {
const engine::Register<EventBasedButton> registered{"EventBasedButton"};
}

void EventBasedButton::Describe(engine::Fields& fields) {
  BaseButton::Describe(fields);
  fields("OnClick", OnClick);
}

}  // namespace game
