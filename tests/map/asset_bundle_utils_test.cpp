// Loading pages of the map from bundles.
#include "map/asset_bundle_utils.h"

#include <gtest/gtest.h>

#include "engine/archive.h"
#include "engine/assets.h"
#include "engine/files.h"
#include "engine/template.h"
#include "shell/task.h"

namespace game {
namespace {

TEST(AssetBundleUtils, LoadsThePageOfAMapIfItExistsAndIsValid) {
  engine::MemoryFiles memory;
  engine::Files& files = memory;
  engine::Loop loop;
  const auto bundle = [&](const char* map, const char* page, const char* text) {
    const std::filesystem::path file = std::filesystem::path("/made") / page;
    files.Write(file, text);
    engine::Zip(std::span(&file, 1), engine::AssetsFolder() / "Maps/Android" / map);
  };
  bundle("map012", "MapPage012.json", R"({ "children": [{ "name": "Room" }] })");
  bundle("map013", "MapPage013.json", "{ broken");
  bundle("map014", "MapPage012.json", "{}");

  const struct {
    const char* Description;
    int Map;
    const char* Found;
  } cases[] = {{"a valid page", 12, "Room"},
               {"a damaged page", 13, "none"},
               {"the page of another map", 14, "none"},
               {"no bundle", 15, "none"}};
  for (const auto& [description, map, expected] : cases) {
    std::string found;
    StartTask(AssetBundleUtils::LoadMapAsset(map, [&](std::unique_ptr<engine::Template> page) {
      found += page ? page->Instantiate().Child(0).Name : "none";
    }));
    for (int i = 0; i < 3; ++i) loop.Step(false);
    EXPECT_EQ(found, expected) << description;
  }
  EXPECT_TRUE(files.List(files.DataFolder() / "Maps/map012").empty()) << "the unpacked files must be deleted";
}

TEST(AssetBundleUtils, HasNoFolderForAnUnknownPlatform) {
  constexpr int unknownPlatform = 12;
  EXPECT_EQ(AssetBundleUtils::GetPlatformFolderName(unknownPlatform), "No matching Folder for platform");
}

}  // namespace
}  // namespace game
