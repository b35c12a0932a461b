#include "board/level_record.h"

#include "engine/assets.h"
#include "engine/files.h"
#include "levels/level_pack.h"
#include "shell/log_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

std::string FileContent(int levelNo, std::string_view testFile) {
  if (!testFile.empty()) {
    const engine::Files& files = engine::Files::Current();
    return files.Read(files.DataFolder() / OnlineLevelsFolder / testFile).value_or("");
  }
  const engine::AssetView pack(LevelPackPath);
  return std::string(LevelReader::getFile(pack.Content(), LevelFileName(levelNo)).value_or(""));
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

int CountLevels() { return LevelReader::getFileCount(engine::AssetView(LevelPackPath).Content()); }

}  // namespace game
