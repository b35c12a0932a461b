#include "ui/side_by_side.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/sprite.h"

namespace game {
namespace {

const engine::Register<SideBySide> registered{"SideBySide"};

float WidthOf(const engine::Node& node) {
  if (!node.Active()) return 0;
  if (const auto* label = node.Get<engine::Label>()) return label->TextWidth();
  const auto* sprite = node.Get<engine::Sprite>();
  return sprite ? sprite->DrawnSize().x * node.Scale().x : 0;
}

}  // namespace

void SideBySide::Describe(engine::Fields& fields) {
  fields("Gap", Gap);
  fields("Width", Width);
}

// Arranges the group right before it is drawn, because its labels may change until then.
void SideBySide::OnDrawTree(engine::Painter&) {
  float total = -Gap;
  Host().ForEachChild([&](const engine::Node& child) {
    if (const float width = WidthOf(child)) total += width + Gap;
  });
  Host().SetScale(Width > 0 && total > Width ? Width / total : 1);
  float x = -total / 2;
  Host().ForEachChild([&](engine::Node& child) {
    const float width = WidthOf(child);
    if (width == 0) return;
    child.SetPosition(engine::Vec2(x + width / 2, child.Position().y));
    x += width + Gap;
  });
}

}  // namespace game
