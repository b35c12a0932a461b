#include "engine/assets.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace engine {
namespace fs = std::filesystem;
namespace {

fs::path BesideProgram() {
  std::error_code error;
  const fs::path program = fs::read_symlink("/proc/self/exe", error);
  return (error ? fs::current_path() : program.parent_path()) / "assets";
}

fs::path& Folder() {
  static fs::path folder = BesideProgram();
  return folder;
}

}  // namespace

const fs::path& AssetsFolder() { return Folder(); }

void SetAssetsFolder(fs::path folder) { Folder() = std::move(folder); }

std::optional<std::string> ReadAsset(std::string_view path) {
  std::ifstream file(Folder() / path, std::ios::binary);
  if (!file) return std::nullopt;
  return std::string(std::istreambuf_iterator<char>(file), {});
}

std::vector<std::string> ListAssets(std::string_view folder, std::string_view ending) {
  std::vector<std::string> names;
  std::error_code error;
  const fs::path root = Folder() / folder;
  for (const auto& entry : fs::recursive_directory_iterator(root, error)) {
    if (!entry.is_regular_file() || entry.path().extension() != ending) continue;
    names.push_back(entry.path().lexically_relative(root).replace_extension().generic_string());
  }
  std::sort(names.begin(), names.end());
  return names;
}

}  // namespace engine
