#include "levels/level_meta_data.h"

#include <string_view>

#include "engine/format.h"
#include "levels/level_limits.h"
#include "levels/tiled_editor_id.h"
#include "wire/types.h"

namespace game {
namespace {

void Check(int number, int maximum, std::string_view unit) {
  if (number < 1 || number > maximum)
    throw wire::Error(engine::Format("{0} {1}, but there can only be 1 to {2}", number, unit, maximum));
}

}  // namespace

void CheckSizes(const LevelMetaData& level) {
  Check(level.Width, MaxBoardSize, "columns");
  const int64_t cells = int64_t{level.Width} * level.Height;
  if (int64_t(level.CellList.size()) != cells)
    throw wire::Error(engine::Format("{0} cells instead of {1}", level.CellList.size(), cells));
  Check(BoardHeight(level), MaxBoardSize, "rows");
}

int BoardHeight(const LevelMetaData& level) {
  for (int y = 0; y < level.Height; ++y) {
    const auto& first = level.CellList[level.CellIndex(0, y)].TiledObject;
    if (first && first->Id == engine::Index(TiledEditorId::Seperator)) return y;
  }
  return level.Height;
}

}  // namespace game
