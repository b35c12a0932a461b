#include "ui/touch_bounds.h"

#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<TouchBounds> registered{"TouchBounds"};
constexpr float Overhang = 0.5f;
}  // namespace

void TouchBounds::Describe(engine::Fields& fields) {
  fields("Size", Size);
  fields("Offset", Offset);
}

engine::Rect TouchBounds::Area() const {
  engine::Vec2 size = Size;
  if (const auto* panel = Host().Get<engine::Sprite>(); panel && size == engine::Vec2(0, 0))
    size = panel->DrawnSize() + 2 * Overhang;
  const engine::Vec2 middle(Host().ToWorld({Offset, 0}));
  const engine::Vec2 half = size * engine::Vec2(Host().WorldScale()) * 0.5f;
  return {middle - half, middle + half};
}

}  // namespace game
