#include "engine/assets.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>

#include "engine/read_file.h"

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

std::optional<std::string> ReadAsset(std::string_view path) { return ReadFile(Folder() / path); }

AssetView::AssetView(std::string_view path) {
  const int file = ::open((Folder() / path).c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return;
  struct stat status{};
  if (::fstat(file, &status) == 0 && status.st_size > 0) {
    const size_t size = size_t(status.st_size);
    void* begin = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
    if (begin != MAP_FAILED) _content = {static_cast<const char*>(begin), size};
  }
  ::close(file);
}

AssetView::~AssetView() {
  if (!_content.empty()) ::munmap(const_cast<char*>(_content.data()), _content.size());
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
