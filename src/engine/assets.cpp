#include "engine/assets.h"

#include <algorithm>
#include <fstream>

#include "engine/read_file.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

fs::path DefaultAssetsFolder() {
  std::error_code error;
  const fs::path program = fs::read_symlink("/proc/self/exe", error);
  return (error ? fs::current_path() : program.parent_path()) / "assets";
}

fs::path& Folder() {
  static fs::path folder = DefaultAssetsFolder();
  return folder;
}

}  // namespace

const fs::path& AssetsFolder() { return Folder(); }

void SetAssetsFolder(fs::path folder) { Folder() = std::move(folder); }

std::optional<std::string> ReadAsset(std::string_view path) { return ReadFile(Folder() / path); }

std::string ReadAssetPart(std::string_view path, size_t begin, size_t size) {
  std::ifstream file(Folder() / path, std::ios::binary);
  std::error_code error;
  const size_t whole = file ? size_t(fs::file_size(Folder() / path, error)) : 0;
  if (error || begin >= whole) return "";
  std::string part(std::min(size, whole - begin), '\0');
  file.seekg(std::streamoff(begin));
  file.read(part.data(), std::streamsize(part.size()));
  part.resize(size_t(file.gcount()));
  return part;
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
