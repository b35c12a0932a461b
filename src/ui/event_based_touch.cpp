#include "ui/event_based_touch.h"

namespace game {
namespace {
const engine::Register<EventBasedTouch> registered{"EventBasedTouch"};
}

void EventBasedTouch::Describe(engine::Fields& fields) {
  BaseButton::Describe(fields);
  fields("OnClick", OnClick);
}

}  // namespace game
