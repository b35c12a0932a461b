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
// So many bytes of a file from there on, or those that are left.
std::string ReadAssetPart(std::string_view path, size_t begin, size_t size);
// The paths of all files below a folder with that ending, sorted, relative to the folder and without the
// ending.
std::vector<std::string> ListAssets(std::string_view folder, std::string_view ending);

}  // namespace engine
