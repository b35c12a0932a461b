#include "dialogs/touch_bounds.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<TouchBounds> registered{"TouchBounds"};
}

void TouchBounds::Describe(engine::Fields& fields) {
  fields("Size", Size);
  fields("Offset", Offset);
}

}  // namespace game
