// Loads pages of the map that ship as separate bundles. There are no such bundles yet, so the game doesn't
// use this code.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/routine.h"

namespace engine {
class Template;
}

namespace game {

// Loads maps from bundles. A bundle is an archive in the assets, such as "Maps/Android/map007", which
// contains the template "MapPage007.json".
struct AssetBundleUtils {
  // Receives the page of a map, or null if it couldn't be loaded.
  using PageCallback = std::function<void(std::unique_ptr<engine::Template>)>;

  // Returns the name of a platform's folder. `platform`: 0 is macOS, 7 Windows, 8 iOS, 11 Android.
  static std::string_view GetPlatformFolderName(int platform);
  // Unpacks the bundle of a map, passes its page to `onLoaded` and deletes the unpacked files:
  //   StartTask(AssetBundleUtils::LoadMapAsset(7, [](auto page) { … }));
  static engine::Routine LoadMapAsset(int mapId, PageCallback onLoaded);
};

}  // namespace game
