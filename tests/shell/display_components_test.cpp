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

TEST(DisplayComponentsTest, ABlurFollowsItsTargetAFewFramesLater) {
  constexpr int delay = 3;  // in frames, including the current one
  engine::Loop loop;
  engine::Node& root = engine::Template::FromText("t", R"({ "name": "t", "scale": 2, "children": [
    { "name": "target", "sprite": {}, "components": { "BlurFollower": {
      "DelayInFrames": 3, "TargetSpriteRenderer": ".", "GhostSpriteRenderer": "../ghost" } } },
    { "name": "ghost", "sprite": {} }
  ]})")
                           ->Instantiate();
  engine::Node &target = *root.Find("target"), &ghost = *root.Find("ghost");
  for (int frame = 1; frame <= 5; ++frame) {
    EXPECT_EQ(ghost.Get<engine::Sprite>()->Enabled(), frame > delay);
    target.SetPosition(engine::Vec3(frame, 0, 0));
    loop.Step();
  }
  EXPECT_FLOAT_EQ(ghost.Position().x, target.Position().x - (delay - 1));
  EXPECT_GT(ghost.WorldPosition().z, target.WorldPosition().z) << "the blur must be behind its target";
}

TEST(DisplayComponentsTest, ADynamicScalerFillsTheWidthOfTheScreen) {
  constexpr float parentScale = 2, pictureWidth = 2;
  engine::Loop loop;
  engine::Node& root = engine::Template::FromText("t", R"({ "name": "t", "scale": 2, "children": [
    { "name": "bar", "scale": [1, 3], "sprite": { "size": [2, 1] }, "components": { "DynamicScaler": {} } }
  ]})")
                           ->Instantiate();
  loop.Step();
  const engine::Vec3 scale = root.Find("bar")->Scale();
  EXPECT_FLOAT_EQ(scale.x * parentScale * pictureWidth, CameraHelper->Width);
  EXPECT_FLOAT_EQ(scale.y, 3) << "the height must not change";
}

TEST(SharedImageLibraryTest, HasPicturesForGoalsBalancesAndMedals) {
  engine::Loop loop;
  for (int no = 0; no <= int(InventoryItemType::UnlimitedLife); ++no) {
    const auto type = InventoryItemType(no);
    const bool hasIcon = bool(SharedImageLibrary::GetSpriteByInventoryType(type));
    const bool hasGlow = bool(SharedImageLibrary::GetGlowSpriteByItemType(type));
    if (type == InventoryItemType::UnlimitedLife)
      EXPECT_TRUE(hasIcon && !hasGlow);
    else
      EXPECT_EQ(hasIcon, hasGlow) << Name(type);
  }
  const std::string lastMedal = SharedImageLibrary::GetMedalSprite(2).Name();
  EXPECT_NE(lastMedal, SharedImageLibrary::GetMedalSprite(1).Name());
  EXPECT_EQ(SharedImageLibrary::GetMedalSprite(99).Name(), lastMedal);
  EXPECT_TRUE(SharedImageLibrary::GetGoalSpriteByItemType(ItemType::Duck));
  std::string logged;
  engine::SetLogSink([&](auto, auto, std::string_view text) { logged = text; });
  EXPECT_FALSE(SharedImageLibrary::GetGoalSpriteByItemType(ItemType::MagicHat));
  engine::SetLogSink({});
}

}  // namespace
}  // namespace game
