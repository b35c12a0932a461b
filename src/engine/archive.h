// Zip archives of whole files.
#pragma once

#include <filesystem>
#include <span>

namespace engine {

// Packs the files, under their own names without folders, into a new archive. `level` is how hard it tries: 1
// fast to 9 small. False when a file is missing or the archive can't be written; then an older one stays.
bool Zip(std::span<const std::filesystem::path> files, const std::filesystem::path& archive, int level = 6);

// Unpacks all files of an archive below the folder. An archive that is damaged, too big (256 MB unpacked), or
// holds an entry that would land outside of the folder or is a link, is refused as a whole: then the result
// is false and nothing was written.
bool Unzip(const std::filesystem::path& archive, const std::filesystem::path& folder);

}  // namespace engine
