// Packs files into zip archives, and unpacks them.
#pragma once

#include <filesystem>
#include <span>
#include <string_view>

namespace engine {

// Packs files into a new archive, under their file names without the folders. `level`: compression from 1
// (fast) to 9 (small). Returns false if a file is missing or the archive can't be written; an existing
// archive then stays unchanged.
bool Zip(std::span<const std::filesystem::path> files, const std::filesystem::path& archive, int level = 6);

// Unpacks all files of an archive into the folder. Returns false and writes nothing if the archive is damaged
// or too big (more than 256 MB unpacked), or if an entry is a link or would land outside the folder.
bool Unzip(const std::filesystem::path& archive, const std::filesystem::path& folder);

// Replaces everything in the folder with the files of an archive, except for links and entries that would
// land outside the folder. Returns false and changes nothing if the archive is damaged, too big or empty.
// `part`: if set, only this folder of the archive is unpacked.
bool ReplaceFolderFromZip(const std::filesystem::path& archive, const std::filesystem::path& folder,
                          std::string_view part = {});

}  // namespace engine
