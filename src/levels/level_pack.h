// The level pack: a single file with all levels that ship with the game.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace game {

class LevelReader {
 public:
  // Position and size of a file in the pack, in bytes.
  struct FileRange {
    size_t Begin, Size;
  };
  // Returns the position of a file. The result is empty if there is no such file, or if the directory at the
  // beginning of the pack is incomplete. The files after the directory aren't checked.
  static std::optional<FileRange> findFile(std::string_view pack, std::string_view fileName);

  // Returns the number of files in the pack, or 0 if the stored number is missing or negative.
  static int getFileCount(std::string_view pack);
  // Returns the content of a file, or an empty optional if there is no such file. If the pack ends inside the
  // file, returns the part that exists. The result points into the pack.
  static std::optional<std::string_view> getFile(std::string_view pack, std::string_view fileName);
};

struct LevelFile {
  std::string Name;
  std::string Content;
};

// Creates a level pack from the given files. Used by the tools that build the pack.
std::string MakeLevelPack(std::span<const LevelFile> files);

// Returns the name of a level's file: a hash, so that nobody can guess the level number from it.
std::string LevelFileName(int levelNo);

}  // namespace game
