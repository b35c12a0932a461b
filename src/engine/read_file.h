// Reads any file on the disk. For the game's own files, use ReadAsset (assets.h) or Files (files.h) instead.
#pragma once

#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <string>
#include <utility>

namespace engine {

// Returns the content, or nothing if the file can't be read.
inline std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  std::ostringstream content;
  content << file.rdbuf();
  if (content.bad()) return std::nullopt;
  return std::move(content).str();
}

}  // namespace engine
