#include "levels/level_record.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/files.h"
#include "engine/format.h"
#include "levels/level_drawing.h"
#include "levels/level_pack.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

// Numbers of bytes to read from the beginning of the level pack. `HeaderSize`: for the header alone.
// `DirectorySize`: for the header and a directory of up to 3,000 levels.
constexpr size_t HeaderSize = 16, DirectorySize = 128 * 1024;

engine::PerRun<int> levelsInPack{0};  // 0 until HighestPlayableLevel has counted them

// Reads a file from the level pack. Loads only the pack's directory and the requested file.
std::string ReadFromPack(std::string_view fileName) {
  for (size_t size = DirectorySize;; size *= 4) {
    const std::string start = engine::ReadAssetPart(LevelPackPath, 0, size);
    if (const auto range = LevelReader::findFile(start, fileName))
      return engine::ReadAssetPart(LevelPackPath, range->Begin, range->Size);
    if (start.size() < size) return "";
  }
}

std::string LoadLevelFile(int levelNo, std::string_view testFile) {
  if (!testFile.empty()) {
    const engine::Files& files = engine::Files::Current();
    return files.Read(files.DataFolder() / OnlineLevelsFolder / testFile).value_or("");
  }
  return ReadFromPack(LevelFileName(levelNo));
}

// Reads a level from its drawing, which is a text file. Also accepts levels that can't be played yet.
LevelMetaData ReadDrawingFile(const std::filesystem::path& drawing) try {
  LevelMetaData level = ParseLevelDrawing(engine::Files::Current().Read(drawing).value_or("")).Level;
  level.Name = drawing.stem();
  return level;
} catch (const LevelDrawingError& error) {
  throw wire::Error(error.MessageIn(drawing));
}

}  // namespace

std::filesystem::path FindDrawing(int levelNo) {
  if (DrawingsFolder->empty()) return {};
  const std::string number = engine::Format("{0:0000}_", levelNo);
  for (const std::string& name : engine::Files::Current().List(*DrawingsFolder))
    if (name.starts_with(number) && name.ends_with(".txt")) return *DrawingsFolder / name;
  return {};
}

std::optional<LevelMetaData> LoadLevelRecord(int levelNo, std::string_view testFile) {
  try {
    const std::filesystem::path drawing = testFile.empty() ? FindDrawing(levelNo) : "";
    auto level = drawing.empty() ? wire::ReadWithLength<LevelMetaData>(LoadLevelFile(levelNo, testFile))
                                 : ReadDrawingFile(drawing);
    if (!level) throw wire::Error(std::to_string(levelNo));  // there is no such file
    CheckSizes(*level);
    LogManager::Debug(LogTags::LevelBuilder, "Loaded Level name is:{0}", level->Name.value_or(""));
    return level;
  } catch (const wire::Error& error) {
    LogManager::Debug(LogTags::LevelBuilder, "Can not Deserialize levels:{0} ", error.what());
    return {};
  }
}

int CountLevels() { return LevelReader::getFileCount(engine::ReadAssetPart(LevelPackPath, 0, HeaderSize)); }

int HighestPlayableLevel() {
  if (levelsInPack == 0) levelsInPack = CountLevels();
  const int limit = Constants::Config->MaxLevel;
  return limit > 0 ? std::min<int>(limit, levelsInPack) : levelsInPack;
}

}  // namespace game
