#include "ui/stack.h"

#include <algorithm>

#include "engine/fields.h"
#include "engine/node.h"
#include "engine/sprite.h"

namespace game {
namespace {

const engine::Register<Stack> registered{"Stack"};

constexpr float TextRowHeight = 0.2f;  // height of a row without any picture

float HeightOf(const engine::Node& row) {
  if (!row.ActiveSelf()) return 0;
  float height = TextRowHeight;
  for (const engine::Sprite* part : row.GetAllInChildren<engine::Sprite>())
    height = std::max(height, part->DrawnSize().y);
  return height;
}

}  // namespace

void Stack::Describe(engine::Fields& fields) {
  fields("Sheet", Sheet);
  fields("Height", Height);
  fields("Gap", Gap);
}

void Stack::OnStart() {
  if (Sheet) {
    _sheetHeight = Sheet->DrawnSize().y;
    _sheetY = Sheet->Host().Position().y;
  }
  Arrange();
}

void Stack::Arrange() {
  float spaceLeft = Height;
  int rows = 0;
  Host().ForEachChild([&](const engine::Node& row) {
    const float height = HeightOf(row);
    spaceLeft -= height;
    rows += height > 0;
  });
  const float gap = std::min(Gap, spaceLeft / float(std::max(rows - 1, 1)));
  float top = 0;
  Host().ForEachChild([&](engine::Node& row) {
    const float height = HeightOf(row);
    if (height == 0) return;
    row.SetPosition(engine::Vec2(row.Position().x, top - height / 2));
    top -= height + gap;
  });
  FitSheet(Height + top + gap);
}

void Stack::FitSheet(float freeHeight) const {
  if (!Sheet) return;
  Sheet->Size.y = _sheetHeight - freeHeight;
  Sheet->Host().SetPosition(engine::Vec2(Sheet->Host().Position().x, _sheetY + freeHeight / 2));
}

}  // namespace game
