#include "board/item_properties.h"

#include <gtest/gtest.h>

#include "levels/level_meta_data.h"

namespace game {
namespace {

TEST(ItemProperties, ReadsValidEntriesAndSkipsMalformedOnes) {
  const std::vector<MapFieldEntry> entries{
      {"Frame", "1"},      {"capacity", "12"}, {"order", "first"}, {"direction", "7"}, {"wall", "a"},
      {"offset", "0.5:x"}, {"scale", "1.25"},  {"colour", "3"},    {"capacity", "9"},  {"scale", "0"}};
  const ItemProperties properties(entries);
  EXPECT_TRUE(properties.HasFrame);
  EXPECT_EQ(properties.Capacity, 9);
  EXPECT_EQ(properties.Order, 0);
  EXPECT_EQ(properties.Direction, Direction::Right);
  EXPECT_EQ(properties.MatchType, MatchType::None);
  EXPECT_EQ(properties.WallGroup, "a");
  EXPECT_EQ(properties.Offset, engine::Vec2(0.5f, 0));
  EXPECT_EQ(properties.Scale, 1.25f);
}

}  // namespace
}  // namespace game
