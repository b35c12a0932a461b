#include "board/level_record.h"

#include "board/level_pack.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "engine/format.h"
#include "shell/log_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

constexpr int LongestSide = 9;
constexpr int MostRows = 64;  // with those that fall in first
constexpr int Seperator = 10;

void Check(int number, int most, std::string_view what) {
  if (number < 1 || number > most)
    throw wire::Error(engine::Format("{0} {1}, there can be 1 to {2}", number, what, most));
}

std::string FileContent(int levelNo, std::string_view testFile) {
  if (!testFile.empty()) {
    const engine::Files& files = engine::Files::Current();
    return files.Read(files.DataFolder() / OnlineLevelsFolder / testFile).value_or("");
  }
  const std::string pack = engine::ReadAsset(LevelPackPath).value_or("");
  return std::string(LevelReader::getFile(pack, LevelFileName(levelNo)).value_or(""));
}

}  // namespace

std::optional<LevelMetaData> LoadLevelRecord(int levelNo, std::string_view testFile) {
  try {
    auto level = wire::ReadWithLength<LevelMetaData>(FileContent(levelNo, testFile));
    if (!level) throw wire::Error(std::to_string(levelNo));
    CheckSizes(*level);
    LogManager::Debug(LogTags::LevelBuilder, "Loaded Level name is:{0}", level->Name.value_or(""));
    return level;
  } catch (const wire::Error& error) {
    LogManager::Debug(LogTags::LevelBuilder, "Can not Deserialize levels:{0} ", error.what());
    return {};
  }
}

void CheckSizes(const LevelMetaData& level) {
  Check(level.Width, LongestSide, "columns");
  Check(level.Height, MostRows, "rows with those that fall in");
  const size_t cells = size_t(level.Width * level.Height);
  if (level.CellList.size() != cells)
    throw wire::Error(engine::Format("{0} cells in place of {1}", level.CellList.size(), cells));
  Check(BoardHeight(level), LongestSide, "rows");
}

int BoardHeight(const LevelMetaData& level) {
  for (int y = 0; y < level.Height; ++y) {
    const auto& first = level.CellList[size_t((level.Height - 1 - y) * level.Width)].TiledObject;
    if (first && first->Id == Seperator) return y;
  }
  return level.Height;
}

}  // namespace game
