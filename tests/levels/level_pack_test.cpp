#include "levels/level_pack.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/files.h"
#include "levels/level_record.h"
#include "shell/constants.h"
#include "support/assets_folder.h"
#include "support/hex.h"
#include "wire/codec.h"

namespace game {
namespace {

const LevelFile Files[] = {{"a", "first"}, {"A", "other"}, {"a", "second"}, {std::string(200, 'x'), "end"}};

constexpr size_t HeaderSize = 8;  // the number of files follows

// The directory contains the length of each name, the name, and the size of the file.
TEST(LevelPack, HasADirectoryBeforeTheFiles) {
  const LevelFile file{"ab", "xyz"};
  const std::string count = "01 00 ", directory = "02 61 62 03 00 00 00 ", content = "78 79 7A";
  EXPECT_EQ(support::ToHex(MakeLevelPack({&file, 1}).substr(HeaderSize)), count + directory + content);
}

TEST(LevelPack, FindsTheFirstFileWithAName) {
  const std::string pack = MakeLevelPack(Files);
  EXPECT_EQ(LevelReader::getFile(pack, "a"), "first");
  EXPECT_EQ(LevelReader::getFile(pack, "A"), "other");
  EXPECT_EQ(LevelReader::getFile(pack, std::string(200, 'x')), "end");
  EXPECT_EQ(LevelReader::getFile(pack, "b"), std::nullopt);
}

TEST(LevelPack, ReturnsNoFileOrAShorterOneIfThePackIsCutShort) {
  const std::string pack = MakeLevelPack(Files);
  const size_t directory = pack.size() - std::string("firstothersecondend").size();
  for (size_t size = 0; size < pack.size(); ++size) {
    const auto end = LevelReader::getFile(std::string_view(pack).substr(0, size), std::string(200, 'x'));
    if (size < directory) {
      EXPECT_EQ(end, std::nullopt) << size;
    } else {
      EXPECT_EQ(end, std::string_view("end").substr(0, 3 - std::min<size_t>(3, pack.size() - size))) << size;
    }
  }
  for (std::string_view count : {"\xFF\xFF", "\x00\x80"}) {
    std::string negative = pack;
    EXPECT_EQ(LevelReader::getFile(negative.replace(HeaderSize, 2, count.data(), 2), "a"), std::nullopt);
  }
}

LevelMetaData Level(int width, int height) {
  return {.Name = "Test",
          .Width = width,
          .Height = height,
          .CellList = std::vector<CellMetaData>(size_t(width * height))};
}

struct LevelRecordTest : testing::Test {
  support::AssetsFolder assets;
  engine::MemoryFiles files;

  void Pack(const LevelFile& file) {
    const auto path = assets.Path() / LevelPackPath;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << MakeLevelPack({&file, 1});
  }
};

TEST_F(LevelRecordTest, LoadsALevelFromThePack) {
  EXPECT_FALSE(LoadLevelRecord(7));
  Pack({LevelFileName(7), wire::WriteWithLength(Level(9, 9))});
  EXPECT_EQ(LoadLevelRecord(7)->Name, "Test");
  EXPECT_FALSE(LoadLevelRecord(70));
}

TEST_F(LevelRecordTest, LoadsATestLevelWithoutThePack) {
  EXPECT_FALSE(LoadLevelRecord(7, "test.bin"));
  engine::Files::Current().Write(files.DataFolder() / "onlinelevels/test.bin",
                                 wire::WriteWithLength(Level(1, 2)));
  EXPECT_EQ(LoadLevelRecord(7, "test.bin")->Height, 2);
}

TEST_F(LevelRecordTest, RefusesARecordThatIsCutShort) {
  const std::string whole = wire::WriteWithLength(Level(2, 2));
  for (size_t size = 0; size < whole.size(); ++size) {
    Pack({LevelFileName(1), whole.substr(0, size)});
    EXPECT_FALSE(LoadLevelRecord(1)) << size;
  }
}

TEST_F(LevelRecordTest, RefusesSizesThatNoBoardCanHave) {
  LevelMetaData missingCell = Level(9, 9);
  missingCell.CellList.pop_back();
  LevelMetaData huge = Level(0, 0);
  huge.Width = 4;
  huge.Height = 1 << 30;
  for (const LevelMetaData& level :
       {Level(0, 5), Level(10, 5), Level(5, 10), Level(9, 65), missingCell, huge})
    EXPECT_THROW(CheckSizes(level), wire::Error);

  LevelMetaData refilled = Level(3, 200);  // nine rows, a separator, and the rows that fall in first
  refilled.CellList[190 * 3].TiledObject = {.Id = 10};
  EXPECT_NO_THROW(CheckSizes(refilled));
  EXPECT_EQ(BoardHeight(refilled), 9);
  refilled.CellList[199 * 3].TiledObject = {.Id = 10};
  EXPECT_THROW(CheckSizes(refilled), wire::Error);
}

TEST(HighestPlayableLevel, IsNeverMissingFromThePack) {
  const int last = CountLevels();
  const struct {
    int ConfigLimit, Highest;
  } cases[] = {{last, last}, {last + 200, last}, {last - 1, last - 1}, {0, last}, {-3, last}};
  for (const auto& [configured, highest] : cases) {
    Constants::Config->MaxLevel = configured;
    EXPECT_EQ(HighestPlayableLevel(), highest) << configured;
  }
  engine::ResetPerRun();
  EXPECT_TRUE(LoadLevelRecord(HighestPlayableLevel()));
  EXPECT_FALSE(LoadLevelRecord(HighestPlayableLevel() + 1));
}

}  // namespace
}  // namespace game
