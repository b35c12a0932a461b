#include "board/grid_extensions.h"

#include <cmath>

#include "board/cell.h"
#include "board/match_group.h"
#include "board/tessary_grid.h"

namespace game {
namespace {

struct Offset {
  int X, Y;
};
using Rings = std::array<std::vector<Offset>, std::tuple_size_v<CellRings>>;

// Sorts the offsets from a centre into rings by their distance. The first ring contains the eight neighbours,
// and each further ring is one cell wider. The last ring also contains everything beyond it.
Rings MakeOffsets() {
  constexpr int reach = MaxBoardSize - 1;
  constexpr double rounding = 1e-9;
  const double firstRadius = std::sqrt(2.0);  // distance of the diagonal neighbours
  Rings rings;
  for (int x = -reach; x <= reach; ++x)
    for (int y = -reach; y <= reach; ++y) {
      if (x == 0 && y == 0) continue;
      const double ring = std::ceil(std::hypot(x, y) - firstRadius - rounding);
      rings[std::min(rings.size() - 1, size_t(std::max(0.0, ring)))].push_back({x, y});
    }
  return rings;
}

}  // namespace

CellRings GetCircles(const TessaryGrid& grid, const Cell& centerPoint) {
  static const Rings offsets = MakeOffsets();
  CellRings circles;
  for (size_t ring = 0; ring < offsets.size(); ++ring)
    for (const Offset& offset : offsets[ring])
      if (Cell* cell = grid.At(centerPoint.X + offset.X, centerPoint.Y + offset.Y))
        circles[ring].push_back(cell);
  return circles;
}

}  // namespace game
