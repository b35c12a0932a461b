// Zip archives of whole files.
#pragma once

#include <filesystem>
#include <span>
#include <string_view>

namespace engine {

// Packs the files, under their own names without folders, into a new archive. `level` is how hard it tries: 1
// fast to 9 small. False when a file is missing or the archive can't be written; then an older one stays.
bool Zip(std::span<const std::filesystem::path> files, const std::filesystem::path& archive, int level = 6);

// Unpacks all files of an archive below the folder. An archive that is damaged, too big (256 MB unpacked), or
// holds an entry that would land outside of the folder or is a link, is refused as a whole: then the result
// is false and nothing was written.
bool Unzip(const std::filesystem::path& archive, const std::filesystem::path& folder);

// Puts the files of an archive in place of all that the folder holds. Entries that would land outside of it
// and links are left out. An archive that is damaged, too big or without a file changes nothing, and the
// result is false. With `part`, only what lies in that folder of the archive counts.
bool UnzipInPlaceOf(const std::filesystem::path& archive, const std::filesystem::path& folder,
                    std::string_view part = {});

}  // namespace engine
