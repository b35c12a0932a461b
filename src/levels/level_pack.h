// The level pack: all level files that ship with the game, in one.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace game {

class LevelReader {
 public:
  // Where a file lies in its pack.
  struct Place {
    size_t Begin, Size;
  };
  // The place of a file; none when there is no such file, or when the directory at the beginning of the pack
  // isn't all there. What follows it isn't looked at.
  static std::optional<Place> findFile(std::string_view pack, std::string_view fileName);

  // How many files the pack holds; 0 when it is none.
  static int getFileCount(std::string_view pack);
  // The content of a file in the pack, or none. A pack that is cut short inside the file gives what is there.
  // The result points into the pack.
  static std::optional<std::string_view> getFile(std::string_view pack, std::string_view fileName);
};

struct LevelFile {
  std::string Name;
  std::string Content;
};

// The pack that holds these files, for the tools that build it.
std::string MakeLevelPack(std::span<const LevelFile> files);

// The name of a level's file. It tells nobody which level it is.
std::string LevelFileName(int levelNo);

}  // namespace game
