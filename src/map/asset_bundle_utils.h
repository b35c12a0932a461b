// Pages of the map that ship as bundles of their own. There are none yet, and the map shows its rooms by
// itself.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/routine.h"

namespace engine {
class Template;
}

namespace game {

// A bundle is an archive among the assets, "Maps/Android/map007", with the template "MapPage007.json" in it.
struct AssetBundleUtils {
  // Gets the page of a map, or none.
  using Receiver = std::function<void(std::unique_ptr<engine::Template>)>;

  // The folder of a platform, by the number that it has in engines: 0 macOS, 7 Windows, 8 iOS, 11 Android.
  static std::string_view GetPlatformFolderName(int platform);
  // Opens the bundle of that map, hands over its page and closes it again:
  //   StartTask(AssetBundleUtils::LoadMapAsset(7, [](auto page) { … }));
  static engine::Routine LoadMapAsset(int mapId, Receiver onLoaded);
};

}  // namespace game
