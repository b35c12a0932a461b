#include "levels/wall_signs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

#include "engine/format.h"
#include "levels/level_drawing.h"

namespace game {
namespace {

constexpr float SignSize = 1.4f;
// Costs of moving a sign one column or row away from the middle of its wall. Each cell that the sign hides
// costs 1. Moving sideways costs more, because most boards are symmetrical from left to right.
constexpr float CostPerColumn = 0.3f, CostPerRow = 0.1f;

struct GridPosition {
  float X, Y;  // in columns from the left and rows from the top
};

// Returns the area by which a sign overlaps a square of this size.
float GetOverlap(GridPosition sign, GridPosition other, float size) {
  const auto overlapAlong = [size](float distance) {
    return std::clamp((SignSize + size) / 2 - std::abs(distance), 0.0f, size);
  };
  return overlapAlong(sign.X - other.X) * overlapAlong(sign.Y - other.Y);
}

std::string WallOf(const CellMetaData& cell) { return PropertyOf(*cell.TiledObject, "wall"); }

GridPosition PositionOf(const LevelMetaData& level, size_t cell) {
  return {float(cell % size_t(level.Width)), float(cell / size_t(level.Width))};
}

GridPosition CenterOf(const LevelMetaData& level, const std::string& wall) {
  GridPosition first{float(level.Width), float(level.Height)}, last{0, 0};
  for (size_t i = 0; i < level.CellList.size(); ++i) {
    if (WallOf(level.CellList[i]) != wall) continue;
    const GridPosition position = PositionOf(level, i);
    first = {std::min(first.X, position.X), std::min(first.Y, position.Y)};
    last = {std::max(last.X, position.X), std::max(last.Y, position.Y)};
  }
  return {(first.X + last.X) / 2, (first.Y + last.Y) / 2};
}

// Returns the area of other cells and signs that this sign would hide.
float GetHiddenArea(const LevelMetaData& level, const std::string& wall, GridPosition sign,
                    const std::map<std::string, GridPosition>& signs) {
  float hidden = 0;
  const auto firstBoardCell = size_t((level.Height - BoardHeight(level)) * level.Width);
  for (size_t i = firstBoardCell; i < level.CellList.size(); ++i) {
    const bool isHole = level.CellList[i].TiledObject->Id == 0;
    if (!isHole && WallOf(level.CellList[i]) != wall) hidden += GetOverlap(sign, PositionOf(level, i), 1);
  }
  for (const auto& [other, position] : signs) hidden += GetOverlap(sign, position, SignSize);
  return hidden;
}

// Returns the best position for the sign of a wall, in the middle of a cell or halfway between two cells.
GridPosition FindBestPosition(const LevelMetaData& level, const std::string& wall,
                              const std::map<std::string, GridPosition>& signs) {
  const GridPosition middle = CenterOf(level, wall);
  GridPosition best = middle;
  float lowestCost = GetHiddenArea(level, wall, middle, signs);
  for (float x = 0; x <= float(level.Width - 1); x += 0.5f)
    for (float y = 0; y <= float(level.Height - 1); y += 0.5f) {
      const float cost = GetHiddenArea(level, wall, {x, y}, signs) + CostPerColumn * std::abs(x - middle.X) +
                         CostPerRow * std::abs(y - middle.Y);
      if (cost >= lowestCost - 0.01f) continue;
      lowestCost = cost;
      best = {x, y};
    }
  return best;
}

// Stores how far the sign is from the middle of its wall, unless it is in the middle. Like all properties of
// a wall, the offset is stored in each of its cells.
void StoreOffset(CellMetaData& cell, GridPosition middle, GridPosition sign) {
  const float right = sign.X - middle.X, up = middle.Y - sign.Y;
  if (right == 0 && up == 0) return;
  cell.TiledObject->Properties.push_back(
      {.key = "offset", .value = engine::ToText(right) + ":" + engine::ToText(up)});
}

}  // namespace

void PlaceWallSigns(LevelMetaData& level) {
  std::map<std::string, GridPosition> signs;  // by name of the wall
  for (const CellMetaData& cell : level.CellList)
    if (const std::string wall = WallOf(cell); !wall.empty() && !signs.contains(wall))
      signs.emplace(wall, FindBestPosition(level, wall, signs));
  for (CellMetaData& cell : level.CellList)
    if (const auto sign = signs.find(WallOf(cell)); sign != signs.end())
      StoreOffset(cell, CenterOf(level, sign->first), sign->second);
}

}  // namespace game
