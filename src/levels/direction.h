// The eight sides of a cell.
#pragma once

#include <string_view>

#include "engine/enum_names.h"

namespace game {

// As a way to go, Up is the row above. As the side that something comes from, Up means that it comes from
// above.
enum class Direction { None, Up, Down, LeftUp, Left, LeftDown, RightUp, Right, RightDown };

engine::ValueNames EnumNames(Direction);
std::string_view Name(Direction direction);

// Columns to the right and rows up.
struct CellStep {
  int X = 0, Y = 0;
  bool operator==(const CellStep&) const = default;
};

// The step that leads to the neighbour on that side; none for None and for numbers that are no direction.
constexpr CellStep StepTo(Direction direction) {
  constexpr CellStep steps[] = {{0, 0}, {0, 1}, {0, -1}, {-1, 1}, {-1, 0}, {-1, -1}, {1, 1}, {1, 0}, {1, -1}};
  const int index = engine::Index(direction);
  return index >= 0 && index < 9 ? steps[index] : CellStep{};
}

// The side on which something lies that is so many columns to the right and so many rows up.
constexpr Direction SideOf(int x, int y) {
  constexpr Direction sides[3][3] = {{Direction::LeftDown, Direction::Left, Direction::LeftUp},
                                     {Direction::Down, Direction::None, Direction::Up},
                                     {Direction::RightDown, Direction::Right, Direction::RightUp}};
  return sides[(x > 0) - (x < 0) + 1][(y > 0) - (y < 0) + 1];
}

}  // namespace game
