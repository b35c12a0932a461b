// Tests small components that change how a node looks.
#include <gtest/gtest.h>

#include "data/inventory_item_type.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "levels/item_types.h"
#include "shell/camera_helper.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

TEST(DisplayComponentsTest, TrailATargetAndFillTheWidth) {
  engine::Loop loop;
  engine::Node& root = engine::Template::FromText("t", R"({ "name": "t", "scale": 2, "children": [
    { "name": "target", "sprite": {}, "components": { "BlurFollower": {
      "DelayInFrames": 3, "TargetSpriteRenderer": ".", "GhostSpriteRenderer": "../ghost" } } },
    { "name": "ghost", "sprite": {} },
    { "name": "bar", "scale": [1, 3], "sprite": { "size": [2, 1] }, "components": { "DynamicScaler": {} } }
  ]})")
                           ->Instantiate();
  engine::Node &target = *root.Find("target"), &ghost = *root.Find("ghost");
  for (int i = 1; i <= 5; ++i) {
    EXPECT_EQ(ghost.Get<engine::Sprite>()->Enabled(), i > 3);
    target.SetPosition(engine::Vec3(i, 0, 0));
    loop.Step();
  }
  EXPECT_FLOAT_EQ(ghost.Position().x, 3);
  EXPECT_FLOAT_EQ(ghost.WorldPosition().z, 0.03f);
  EXPECT_FLOAT_EQ(root.Find("bar")->Scale().x * 2 * 2, CameraHelper->Width);
  EXPECT_FLOAT_EQ(root.Find("bar")->Scale().y, 3);
}

TEST(SharedImageLibraryTest, HasPicturesForGoalsBalancesAndMedals) {
  engine::Loop loop;
  for (int type = 0; type <= int(InventoryItemType::UnlimitedLife); ++type) {
    const auto name = InventoryItemType(type);
    const engine::Picture icon = SharedImageLibrary::GetSpriteByInventoryType(name);
    const engine::Picture glow = SharedImageLibrary::GetGlowSpriteByItemType(name);
    EXPECT_EQ(bool(icon) && !glow, name == InventoryItemType::UnlimitedLife);
  }
  EXPECT_EQ(SharedImageLibrary::GetMedalSprite(99).Name(), "ui/medal_3");
  EXPECT_TRUE(SharedImageLibrary::GetGoalSpriteByItemType(ItemType::Duck));
  std::string logged;
  engine::SetLogSink([&](auto, auto, std::string_view text) { logged = text; });
  EXPECT_FALSE(SharedImageLibrary::GetGoalSpriteByItemType(ItemType::MagicHat));
  engine::SetLogSink({});
}

}  // namespace
}  // namespace game
