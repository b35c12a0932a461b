#include "levels/item_catalogue.h"

#include <gtest/gtest.h>

#include <map>

#include "board/goal.h"
#include "engine/picture.h"
#include "engine/template.h"

namespace game {
namespace {

TEST(ItemCatalogue, ListsKindsInOrderAndEachEditorIdOnce) {
  std::map<TiledEditorId, ItemType> seen;
  for (int i = 0; i < ItemTypeCount; ++i) {
    const auto type = static_cast<ItemType>(i);
    EXPECT_EQ(Name(GetItemInfo(type).Type), Name(type));
    for (TiledEditorId id : GetItemInfo(type).EditorIds) {
      EXPECT_TRUE(seen.emplace(id, type).second) << Name(id);
      EXPECT_EQ(AsItemType(id), type) << Name(id);
    }
  }
  // CrateLayer3 and LogLeft have the same numbers as other ids, which take precedence.
  EXPECT_EQ(AsItemType(TiledEditorId::CrateLayer3), ItemType::Ivy);
  EXPECT_EQ(AsItemType(TiledEditorId::LogLeft), ItemType::Blaster);
  EXPECT_EQ(AsItemType(TiledEditorId::Empty), ItemType::None);
  EXPECT_EQ(AsItemType(static_cast<TiledEditorId>(-5)), ItemType::None);
}

TEST(ItemCatalogue, NamesExistingTemplatesAndPictures) {
  for (int i = 0; i < ItemTypeCount; ++i) {
    const ItemInfo& info = GetItemInfo(static_cast<ItemType>(i));
    if (!info.Resources.empty())
      EXPECT_TRUE(engine::Template::Find("Items/" + std::string(info.Resources))) << info.Resources;
    if (!info.GoalPicture.empty()) EXPECT_TRUE(engine::Picture::Exists(info.GoalPicture)) << info.GoalPicture;
  }
}

TEST(ItemCatalogue, FindsGoalsByNameAndOrdersThemByKind) {
  const Goal duck("DuckGoal", 3), bubble("bubblegoal", 9), shelf("shelfgoal", 1), blue("bluecubegoal", 20),
      nothing("treegoal", 2);
  EXPECT_EQ(duck.Type, ItemType::Duck);
  EXPECT_EQ(duck.Count, 3);
  EXPECT_EQ(shelf.Type, ItemType::Billboard);
  EXPECT_EQ(AsMatchType(blue.Type), MatchType::Blue);
  EXPECT_EQ(nothing.Type, ItemType::None);
  EXPECT_LT(duck.Order, bubble.Order);
  EXPECT_LT(bubble.Order, shelf.Order);
  EXPECT_LT(shelf.Order, blue.Order);
}

TEST(ItemCatalogue, FindsGroupsByIdAndName) {
  EXPECT_EQ(AsGroupId(TiledEditorId::Group11), GroupId::Group11);
  EXPECT_EQ(AsGroupId(TiledEditorId::Safe), GroupId::None);
  EXPECT_EQ(AsGroupId("group3"), GroupId::Group3);
  for (const char* wrong : {"group0", "group12", "group", "groupie", ""})
    EXPECT_EQ(AsGroupId(wrong), GroupId::None);
}

}  // namespace
}  // namespace game
