// Replaces the game's assets for one test.
#pragma once

#include "engine/assets.h"
#include "support/temporary_folder.h"

namespace support {

// Empty folder that replaces the game's assets for as long as the object exists.
class AssetsFolder : public TemporaryFolder {
 public:
  AssetsFolder() { engine::SetAssetsFolder(Path()); }
  ~AssetsFolder() { engine::SetAssetsFolder(Shipped); }

  // Folder with the game's own assets.
  const std::filesystem::path Shipped = engine::AssetsFolder();
};

}  // namespace support
