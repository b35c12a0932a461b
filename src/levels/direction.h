// The eight directions from a cell to its neighbours.
#pragma once

#include <string_view>

#include "engine/enum_names.h"

namespace game {

// As a direction of movement, Up leads to the row above. As the origin of a hit, Up means that the hit comes
// from above.
enum class Direction { None, Up, Down, LeftUp, Left, LeftDown, RightUp, Right, RightDown };

engine::ValueNames EnumNames(Direction);
std::string_view Name(Direction direction);

// A step of X columns to the right and Y rows up.
struct CellOffset {
  int X = 0, Y = 0;
  bool operator==(const CellOffset&) const = default;
};

// Returns the step to the neighbour on this side; (0, 0) for None and invalid values.
constexpr CellOffset ToOffset(Direction direction) {
  constexpr CellOffset steps[] = {{0, 0},   {0, 1}, {0, -1}, {-1, 1}, {-1, 0},
                                  {-1, -1}, {1, 1}, {1, 0},  {1, -1}};
  const int index = engine::Index(direction);
  return index >= 0 && index < 9 ? steps[index] : CellOffset{};
}

// Returns the direction of a cell that is `x` columns to the right and `y` rows up.
constexpr Direction ToDirection(int x, int y) {
  constexpr Direction sides[3][3] = {{Direction::LeftDown, Direction::Left, Direction::LeftUp},
                                     {Direction::Down, Direction::None, Direction::Up},
                                     {Direction::RightDown, Direction::Right, Direction::RightUp}};
  return sides[(x > 0) - (x < 0) + 1][(y > 0) - (y < 0) + 1];
}

}  // namespace game
