#include "levels/level_meta_data.h"

#include <gtest/gtest.h>

#include "support/hex.h"
#include "wire/codec.h"

namespace game {
namespace {

using support::FromHex;
using support::ToHex;

// In the bytes below, 08, 10, 18 … begin fields 1, 2, 3 … if these are numbers. 0A, 12, 1A … begin fields 1,
// 2, 3 … if these are texts, lists or messages, whose length follows.

template <class M>
std::string ReadAndWrite(std::string_view hex) {
  return ToHex(wire::Write(wire::Read<M>(FromHex(hex))));
}

TEST(LevelMetaData, WritesRequiredNumbersEvenIfTheyAreZero) {
  EXPECT_EQ(ToHex(wire::Write(CellMetaData())), "10 00");
  EXPECT_EQ(ToHex(wire::Write(CellMetaData{.TiledObject = TiledObjectMetaData{.Id = 9}, .CellItemId = 5})),
            "0A 04 08 09 10 00 10 00 18 05");
  EXPECT_EQ(ToHex(wire::Write(GroupMetaData())), "10 00 18 00 20 00");
  EXPECT_EQ(ToHex(wire::Write(LevelMetaData{.Name = "", .PotionColorData = {-1}})),
            "0A 00 10 00 18 00 20 00 50 FF FF FF FF FF FF FF FF FF 01");
}

TEST(LevelMetaData, ReadsPackedListsAndWritesThemUnpacked) {
  const auto level = wire::Read<LevelMetaData>(FromHex("42 03 01 AC 02 40 07"));
  EXPECT_EQ(level.Stars, (std::vector{1, 300, 7}));
  EXPECT_EQ(ToHex(wire::Write(level)), "10 00 18 00 20 00 40 01 40 AC 02 40 07");
}

TEST(LevelMetaData, WritesUnknownFieldsLast) {
  EXPECT_EQ(ReadAndWrite<LevelMetaData>("62 02 68 69 10 09 18 09 20 14 58 05"),
            "10 09 18 09 20 14 58 05 62 02 68 69");
}

TEST(LevelMetaData, MergesTwoObjectsOnACell) {
  // The objects have the IDs 1 and 2 and the properties "a" and "b". The merged object has the ID 2 and both
  // properties.
  EXPECT_EQ(ReadAndWrite<CellMetaData>("0A 07 08 01 1A 03 0A 01 61 0A 07 08 02 1A 03 0A 01 62"),
            "0A 0E 08 02 10 00 1A 03 0A 01 61 1A 03 0A 01 62 10 00");
}

}  // namespace
}  // namespace game
