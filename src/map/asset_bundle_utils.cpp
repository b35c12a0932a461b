#include "map/asset_bundle_utils.h"

#include <filesystem>

#include "engine/archive.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/template.h"
#include "shell/log_manager.h"

namespace game {
namespace {

using Path = std::filesystem::path;

constexpr int AndroidPlatform = 11;  // all platforms use the Android folder

std::unique_ptr<engine::Template> ReadPage(const Path& folder, const std::string& name) {
  const auto text = engine::Files::Current().Read(folder / (name + ".json"));
  try {
    if (text) return engine::Template::FromText(name, *text);
    LogManager::Error(LogTags::AssetBundleUtils, "LoadMapAsset > No {0} in {1}", name, folder.string());
  } catch (const std::exception& error) {
    LogManager::Error(LogTags::AssetBundleUtils, "LoadMapAsset > Error Loading Bundle:{0}", error.what());
  }
  return nullptr;
}

}  // namespace

std::string_view AssetBundleUtils::GetPlatformFolderName(int platform) {
  switch (platform) {
    case 0:
      return "OSX";
    case 7:
      return "Windows";
    case 8:
      return "iOS";
    case AndroidPlatform:
      return "Android";
    default:
      return "No matching Folder for platform";  // doesn't exist, so loading fails and logs this text
  }
}

engine::Routine AssetBundleUtils::LoadMapAsset(int mapId, PageCallback onLoaded) {
  const std::string number = engine::Format("{0:000}", mapId);
  const Path archive =
      engine::AssetsFolder() / "Maps" / GetPlatformFolderName(AndroidPlatform) / ("map" + number);
  LogManager::Debug(LogTags::AssetBundleUtils, "LoadMapAsset > Path:{0}", archive.string());
  const Path unpacked = engine::Files::Current().DataFolder() / "Maps" / ("map" + number);
  if (!engine::Unzip(archive, unpacked)) {
    LogManager::Error(LogTags::AssetBundleUtils, "Loading bundle request failed!");
    onLoaded(nullptr);
    co_return;
  }
  co_await engine::NextFrame();
  auto page = ReadPage(unpacked, "MapPage" + number);
  engine::Files::Current().Remove(unpacked);
  onLoaded(std::move(page));
}

}  // namespace game
