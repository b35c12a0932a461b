#include "levels/wall_signs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

#include "engine/format.h"

namespace game {
namespace {

constexpr float SignSize = 1.4f;
// Costs of placing the sign one column or one row away from the middle of the wall. They are added to the
// number of cells that the sign hides. Moving up or down costs less, because most boards are symmetrical from
// left to right.
constexpr float CostOfColumn = 0.3f, CostOfRow = 0.1f;

struct Place {
  float X, Y;  // in columns from the left and rows from the top
};

// Returns the area by which a sign overlaps a square of this size.
float Shared(Place sign, Place other, float size) {
  const auto along = [size](float distance) {
    return std::clamp((SignSize + size) / 2 - std::abs(distance), 0.0f, size);
  };
  return along(sign.X - other.X) * along(sign.Y - other.Y);
}

std::string WallOf(const CellMetaData& cell) {
  for (const MapFieldEntry& entry : cell.TiledObject->Properties)
    if (entry.key == "wall") return *entry.value;
  return "";
}

Place PlaceOf(const LevelMetaData& level, size_t cell) {
  return {float(cell % size_t(level.Width)), float(cell / size_t(level.Width))};
}

Place MiddleOf(const LevelMetaData& level, const std::string& wall) {
  Place first{1000, 1000}, last{0, 0};
  for (size_t i = 0; i < level.CellList.size(); ++i) {
    if (WallOf(level.CellList[i]) != wall) continue;
    const Place place = PlaceOf(level, i);
    first = {std::min(first.X, place.X), std::min(first.Y, place.Y)};
    last = {std::max(last.X, place.X), std::max(last.Y, place.Y)};
  }
  return {(first.X + last.X) / 2, (first.Y + last.Y) / 2};
}

// Returns the area of other cells and signs that this sign would hide.
float Hidden(const LevelMetaData& level, const std::string& wall, Place sign,
             const std::map<std::string, Place>& signs) {
  float hidden = 0;
  for (size_t i = size_t((level.Height - BoardHeight(level)) * level.Width); i < level.CellList.size(); ++i)
    if (level.CellList[i].TiledObject->Id != 0 && WallOf(level.CellList[i]) != wall)
      hidden += Shared(sign, PlaceOf(level, i), 1);
  for (const auto& [other, place] : signs) hidden += Shared(sign, place, SignSize);
  return hidden;
}

// Compares all positions in the middle of a cell or halfway between two cells.
Place BestPlace(const LevelMetaData& level, const std::string& wall,
                const std::map<std::string, Place>& signs) {
  const Place middle = MiddleOf(level, wall);
  Place best = middle;
  float least = Hidden(level, wall, middle, signs);
  for (float x = 0; x <= float(level.Width - 1); x += 0.5f)
    for (float y = 0; y <= float(level.Height - 1); y += 0.5f) {
      const float cost = Hidden(level, wall, {x, y}, signs) + CostOfColumn * std::abs(x - middle.X) +
                         CostOfRow * std::abs(y - middle.Y);
      if (cost >= least - 0.01f) continue;
      least = cost;
      best = {x, y};
    }
  return best;
}

}  // namespace

void PlaceWallSigns(LevelMetaData& level) {
  std::map<std::string, Place> signs;
  for (const CellMetaData& cell : level.CellList)
    if (const std::string wall = WallOf(cell); !wall.empty() && !signs.contains(wall))
      signs.emplace(wall, BestPlace(level, wall, signs));
  for (CellMetaData& cell : level.CellList) {
    const auto sign = signs.find(WallOf(cell));
    if (sign == signs.end()) continue;
    const Place middle = MiddleOf(level, sign->first);
    const float right = sign->second.X - middle.X, up = middle.Y - sign->second.Y;
    if (right != 0 || up != 0)
      cell.TiledObject->Properties.push_back(
          {.key = "offset", .value = engine::ToText(right) + ":" + engine::ToText(up)});
  }
}

}  // namespace game
