// Base class of pieces that cover two by two cells.
#pragma once

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/fake_item.h"

namespace game {

// Extends `Base`, a class of pieces, so that each piece covers two by two cells:
//   class CanTossItem : public TwoByTwo<SpriteBasedItem>
// The piece itself is in the lower left cell, which is also its position. The other three cells contain
// FakeItems. All four are added and removed together.
template <class Base>
class TwoByTwo : public Base {
 public:
  void Describe(engine::Fields& fields) override {
    Base::Describe(fields);
    fields("BottomRight", BottomRight);
    fields("TopLeft", TopLeft);
    fields("TopRight", TopRight);
  }

  void SetCurrentCell(Cell* cell) override {
    Base::SetCurrentCell(cell);
    const auto neighbour = [cell](int right, int up) {
      return cell ? cell->CurrentGrid->At(cell->X + right, cell->Y + up) : nullptr;
    };
    BottomRight->SetCurrentCell(neighbour(1, 0));
    TopLeft->SetCurrentCell(neighbour(0, 1));
    TopRight->SetCurrentCell(neighbour(1, 1));
  }
  void OnBeforeRemove() override {
    Base::OnBeforeRemove();
    this->SetCurrentCell(nullptr);
  }

  bool CanFall() const override { return false; }
  bool CanBeInsideBubble() const override { return false; }
  engine::Vec3 GetFireworksPositionOffset() const override { return {0.5f, 0.5f, 0}; }

  engine::Link<FakeItem> BottomRight, TopLeft, TopRight;
};

}  // namespace game
