// Reads any file on the disk. For the game's own files, use ReadAsset (assets.h) or Files (files.h) instead.
#pragma once

#include <filesystem>
#include <fstream>
#include <optional>
#include <string>

namespace engine {

// Returns the content, or nothing if the file can't be read.
inline std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  std::string content;
  for (char part[65536]; file.read(part, sizeof part), file.gcount() > 0;)
    content.append(part, size_t(file.gcount()));
  if (!file.eof()) return std::nullopt;  // reading has failed before the end
  return content;
}

}  // namespace engine
