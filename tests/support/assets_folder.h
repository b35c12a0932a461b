// Assets of their own for one test.
#pragma once

#include "engine/assets.h"
#include "support/temporary_folder.h"

namespace support {

// An empty folder that takes the place of the game's assets as long as the object lives.
class AssetsFolder : public TemporaryFolder {
 public:
  AssetsFolder() { engine::SetAssetsFolder(Path()); }
  ~AssetsFolder() { engine::SetAssetsFolder(Shipped); }

  // The game's own assets.
  const std::filesystem::path Shipped = engine::AssetsFolder();
};

}  // namespace support
