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
  int rowCount = 0;
  Host().ForEachChild([&](const engine::Node& row) {
    const float height = HeightOf(row);
    spaceLeft -= height;
    if (height > 0) ++rowCount;
  });
  // If the rows are too tall, the gap is negative, and they overlap.
  const float gap = std::min(Gap, spaceLeft / float(std::max(rowCount - 1, 1)));
  float top = 0;
  Host().ForEachChild([&](engine::Node& row) {
    const float height = HeightOf(row);
    if (height == 0) return;
    row.SetPosition(engine::Vec2(row.Position().x, top - height / 2));
    top -= height + gap;
  });
  const float unusedHeight = Height + top + gap;  // there is no gap below the last row
  FitSheet(unusedHeight);
}

// Makes the sheet shorter by the height that the rows don't need. Its upper edge stays where it is.
void Stack::FitSheet(float unusedHeight) const {
  if (!Sheet) return;
  Sheet->Size.y = _sheetHeight - unusedHeight;
  Sheet->Host().SetPosition(engine::Vec2(Sheet->Host().Position().x, _sheetY + unusedHeight / 2));
}

}  // namespace game
