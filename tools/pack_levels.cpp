// Packs the drawn levels for the game: pack_levels DRAWINGS-FOLDER PACK
//
// The files are named after the level's number and name, like 0007_up_and_away.txt. The number has four
// digits because the files are sorted as text. Errors are reported with their file and line. If there are
// any, no pack is written.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <vector>

#include "engine/format.h"
#include "engine/read_file.h"
#include "levels/level_drawing.h"
#include "levels/level_pack.h"
#include "shell/log_manager.h"
#include "wire/codec.h"

namespace fs = std::filesystem;

// Replaces the game's own log, which can only be linked together with the whole game.
void game::LogManager::Write(LogType, LogTags, std::string text) { std::cerr << text << "\n"; }

namespace {

std::vector<fs::path> ListDrawings(const fs::path& folder) {
  std::vector<fs::path> drawings;
  for (const fs::path& path : fs::directory_iterator(folder))
    if (path.extension() == ".txt") drawings.push_back(path);
  std::sort(drawings.begin(), drawings.end());
  return drawings;
}

game::LevelFile PackLevel(const fs::path& drawing, int levelNo) {
  const std::string name = drawing.stem();
  const std::string number = engine::Format("{0:0000}", levelNo);
  if (name.substr(0, name.find('_')) != number)  // the numbers of all later levels would be wrong, too
    throw std::runtime_error(engine::Format("{0} should be level {1}", drawing.string(), number));
  game::LevelMetaData level = game::ReadLevelDrawing(engine::ReadFile(drawing).value());
  level.Name = name;
  return {game::LevelFileName(levelNo), wire::WriteWithLength(level)};
}

// Writes the pack under another name first, so that the game never finds an incomplete one.
void WritePack(const std::vector<game::LevelFile>& levels, const fs::path& pack) {
  fs::create_directories(pack.parent_path());
  const fs::path unfinished = pack.string() + ".new";
  std::ofstream file(unfinished, std::ios::binary);
  file << game::MakeLevelPack(levels);
  if (!file.flush()) throw std::runtime_error("cannot write " + unfinished.string());
  fs::rename(unfinished, pack);
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: pack_levels DRAWINGS-FOLDER PACK");
  std::vector<game::LevelFile> levels;
  bool failed = false;
  for (const fs::path& drawing : ListDrawings(arguments[1])) try {
      levels.push_back(PackLevel(drawing, int(levels.size()) + 1));
    } catch (const game::LevelDrawingError& error) {
      std::cerr << error.MessageIn(drawing) << "\n";
      levels.emplace_back();
      failed = true;
    }
  if (levels.empty()) throw std::runtime_error("there are no drawings");
  if (!failed) WritePack(levels, arguments[2]);
  return failed;
} catch (const std::exception& error) {
  std::cerr << "pack_levels: " << error.what() << "\n";
  return 1;
}
