// The files that ship with the game: pictures, sounds, translations, templates, levels.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Returns the folder with the files that ship with the game: next to the program, unless SetAssetsFolder was
// called.
const std::filesystem::path& AssetsFolder();
void SetAssetsFolder(std::filesystem::path folder);  // call it before any file is read

// Returns the entire contents of a file, such as "texts/en.json", or nothing if it can't be read.
std::optional<std::string> ReadAsset(std::string_view path);
// Returns `size` bytes of a file, starting at the offset `begin`, or fewer if the file ends earlier.
std::string ReadAssetPart(std::string_view path, size_t begin, size_t size);
// Returns the paths of all files below a folder, sorted. The paths are relative to the folder and omit the
// extension. `ending`: extension of the files, for example ".json".
std::vector<std::string> ListAssets(std::string_view folder, std::string_view ending);

}  // namespace engine
