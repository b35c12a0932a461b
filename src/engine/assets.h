// The files that ship with the game: pictures, sounds, texts, templates, levels.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The folder that holds them: beside the program, unless told otherwise.
const std::filesystem::path& AssetsFolder();
void SetAssetsFolder(std::filesystem::path folder);

// The whole content of one file ("texts/en.json"), or none.
std::optional<std::string> ReadAsset(std::string_view path);

// A big file of which only a part is wanted: read where one looks at it. Empty when it can't be read.
class AssetView {
 public:
  explicit AssetView(std::string_view path);
  ~AssetView();
  AssetView(const AssetView&) = delete;
  AssetView& operator=(const AssetView&) = delete;
  std::string_view Content() const { return _content; }

 private:
  std::string_view _content;
};

// The paths of all files below a folder with that ending, sorted, relative to the folder and without the
// ending.
std::vector<std::string> ListAssets(std::string_view folder, std::string_view ending);

}  // namespace engine
