#include <gtest/gtest.h>

#include <fstream>

#include "engine/assets.h"
#include "engine/loop.h"
#include "engine/per_run.h"
#include "engine/texts.h"
#include "shell/bezier_curve.h"
#include "shell/simple_limited_cache.h"
#include "shell/sorting_tools.h"
#include "shell/statistics.h"
#include "shell/string_extensions.h"
#include "shell/string_format_utils.h"
#include "shell/texture_extensions.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

TEST(StringExtensions, CleansTextsOfOtherPlayers) {
  EXPECT_EQ(StringExtensions::Printable("Ana 漢字😀 Иван"), "Ana 漢字😀 Иван");
  EXPECT_EQ(StringExtensions::Printable("a\xff\xfe\nb"), "a?b");
  EXPECT_EQ(RegexLib::GetAvailableCharacters("‘Bob’ \t [the]  <b>#1</b>"), "'Bob' the b1/b");
  EXPECT_EQ(RegexLib::GetAvailableCharacters("Зоя, ゆき, 小明, Şule, Zoé, 민수"),
            "Зоя, ゆき, 小明, Şule, Zoé, ");
  for (const auto& [name, letters] : {std::pair{"é-aB3 !", 4}, {"Зоя", 3}, {"小明", 4}, {"ゆ", 2}})
    EXPECT_EQ(RegexLib::CountNameLetters(name), letters) << name;
  EXPECT_EQ(RegexLib::RemoveTags("a <b>1</b> <3 <!-- x > --> <B> 4<5 <size=9"), "a 1 <3  <B> 4<5 <size=9");
  EXPECT_EQ(RegexLib::CleanLine(" \n We  <i>are</i>\n\nmany "), "We are many ");
  EXPECT_EQ(StringExtensions::Trim(" \t a b \n"), "a b");
}

TEST(RegexLib, FindsEmailAddressesAnywhere) {
  for (const char* good : {"ana@mail.example.com", "John.Doe+x@a-b.co", "write to a@b.c!", "@ a@b.c",
                           "a@@b@c.de", "ANA@Mail.COM"})
    EXPECT_TRUE(RegexLib::IsEmail(good)) << good;
  for (const char* bad : {"", "@", "a@", "a@b", "a@.com", "a@-b.com", "a@b-.com", "é@b.com", "a@b..com"})
    EXPECT_FALSE(RegexLib::IsEmail(bad)) << bad;
}

TEST(StringFormatUtils, FormatsTimesAsNumbers) {
  const struct {
    int Seconds;
    bool AlwaysShowsHours;
    const char* Text;
  } cases[] = {{0, true, "00:00"},         {59, false, "00:59"},   {3600, false, "01:00:00"},
               {90061, false, "25:01:01"}, {65, true, "00:01:05"}, {-3600, false, "-01:00:00"}};
  for (const auto& [seconds, alwaysShowsHours, text] : cases)
    EXPECT_EQ(StringFormatUtils::FormatSeconds(seconds, alwaysShowsHours), text);
}

TEST(StringFormatUtils, FormatsTimesInWords) {
  const support::TemporaryFolder folder;
  const auto assets = engine::AssetsFolder();
  engine::SetAssetsFolder(folder.Path());
  std::filesystem::create_directory(folder.Path() / "texts");
  std::ofstream(folder.Path() / "texts/test.json")
      << R"({"daysStr": "d", "hoursStr": "h", "minutesStr": "m", "secondsStr": "s", "timeLeft": "{0} left"})";
  ASSERT_TRUE(engine::SetLanguage("test"));
  constexpr int hour = 3600, day = 24 * hour;
  const struct {
    int Seconds;
    const char *Plain, *Left;
  } cases[] = {{0, "0s", "0s"},
               {59, "59s", "59s"},
               {60, "1m 0s", "1m 0s"},
               {10 * hour, "10h", "10h left"},
               {10 * hour + 60, "10h 1m", "10h 1m"},
               {day + 2 * hour, "1d 2h", "1d 2h left"},
               {day + 59, "1d", "1d left"},
               {2 * day, "2d", "2d left"}};
  for (const auto& [seconds, plain, left] : cases) {
    EXPECT_EQ(StringFormatUtils::FormatTimeLeftString(seconds), plain);
    EXPECT_EQ(StringFormatUtils::FormatTimeLeftString(seconds, true), left);
  }
  engine::SetAssetsFolder(assets);
  engine::ResetPerRun();
}

TEST(Statistics, ChoosesByWeight) {
  int weights[] = {0, 5, 0, 15};
  Statistics::ConvertToWeightedArray(weights);
  constexpr int tries = 4000;
  int counts[4] = {};
  engine::Random chance(3);
  for (int i = 0; i < tries; ++i) ++counts[Statistics::GetRandomWeightedIndex(weights, chance)];
  EXPECT_EQ(counts[0] + counts[2], 0);
  EXPECT_NEAR(counts[1], tries * 5 / (5 + 15), 100);
  EXPECT_EQ(Statistics::GetRandomWeightedIndex(std::vector<int>{0}), 0);
  EXPECT_EQ(Statistics::GetRandomWeightedIndex(std::vector<int>{0, 0}), -1);
}

TEST(SimpleLimitedCache, DropsTheOldestEntry) {
  SimpleLimitedCache<int, std::string> cache(2);
  cache.Put(1, "a");
  cache.Put(1, "b");
  EXPECT_EQ(*cache.Get(1), "b");
  cache.Put(2, "c");
  EXPECT_FALSE(cache.HasKey(1));
  EXPECT_TRUE(cache.HasKey(2));
}

TEST(BezierCurve, FindsPointsByTheirDistance) {
  engine::Loop loop;
  auto& curve = engine::Node::Make("curve").Add<BezierCurve>();
  curve.Host().SetPosition(engine::Vec3(10, 0, 0));
  EXPECT_EQ(curve.GetPointAt(0.5f), engine::Vec3(10, 0, 0)) << "no points";
  curve.Points = {{{0, 0, 0}}, {{3, 0, 0}}, {{3, 1, 0}}};
  EXPECT_EQ(curve.GetPointAt(0), engine::Vec3(10, 0, 0));
  EXPECT_NEAR(curve.GetPointAt(0.5f).x, 12, 1e-4);
  EXPECT_NEAR(curve.GetPointAt(0.875f).y, 0.5f, 1e-4);
  EXPECT_EQ(curve.GetPointAt(2), engine::Vec3(13, 1, 0));
  curve.Points = {{{0, 0, 0}, {}, {0, 2, 0}}, {{4, 0, 0}, {0, 2, 0}, {}}};
  EXPECT_NEAR(curve.GetPointAt(0.5f).y, 1.5f, 1e-3);
  EXPECT_NEAR(curve.GetPointAt(0.5f).x, 12, 1e-3);
}

TEST(TextureExtensions, KeepTheAverageColourOfAPicture) {
  engine::Image picture(4, 2);
  for (int x = 0; x < 4; ++x)
    for (int y = 0; y < 2; ++y) {
      picture.At(x, y)[0] = x < 2 ? 200 : 100;
      picture.At(x, y)[3] = 255;
    }
  TextureExtensions::ResizePro(picture, 2, 1);
  EXPECT_EQ(picture.Pixels, (std::vector<uint8_t>{200, 0, 0, 255, 100, 0, 0, 255}));
  TextureExtensions::ResizePro(picture, 6, 3);
  EXPECT_EQ(picture.At(0, 0)[0], 200);
  EXPECT_EQ(picture.At(5, 2)[0], 100);
  TextureExtensions::ResizePro(picture, 0, -5);
  EXPECT_EQ(picture.Pixels, (std::vector<uint8_t>{150, 0, 0, 255}));
}

TEST(SortingTools, MovesAllNodesBelow) {
  engine::Loop loop;
  auto& container = engine::Node::Make("container");
  auto& picture = engine::Node::Make("picture", &container);
  picture.Order = 3;
  picture.SetActive(false);
  SortingTools::ChangeContainerSorting(container, engine::Layer::UI, 300, -2);
  EXPECT_EQ(picture.Layer, engine::Layer::UI);
  EXPECT_EQ(picture.Order, 303);
  EXPECT_EQ(container.Position().z, -2);
}

}  // namespace
}  // namespace game
