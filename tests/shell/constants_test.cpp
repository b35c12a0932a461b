#include "shell/constants.h"

#include <gtest/gtest.h>

#include "engine/assets.h"
#include "engine/value.h"
#include "shell/addresses.h"

namespace game {
namespace {

TEST(BriskletConfig, TakesWhatTheDocumentNames) {
  const BriskletConfig config = BriskletConfig::Parse(R"({"MaxLevel": 2000, "Other": [1]})");
  EXPECT_EQ(config.MaxLevel, 2000);
  EXPECT_FALSE(config.ShowAd);
  EXPECT_EQ(config.AdLevel, 5);
  for (const char* broken :
       {"", "[]", "{\"MaxLevel\": \"many\"}", "{\"MaxLevel\": 1e20}", "{\"MaxLevel\": 5"})
    EXPECT_THROW(BriskletConfig::Parse(broken), engine::ValueError) << broken;
}

TEST(Constants, NeverAllowLevelsThatAreNotThere) {
  const struct {
    int Configured, There, Highest;
  } cases[] = {{1800, 1800, 1800}, {2000, 1800, 1800}, {500, 1800, 500}, {0, 1900, 1800}, {-3, 40, 40}};
  for (const auto& [configured, there, highest] : cases) {
    Constants::Config->MaxLevel = configured;
    Constants::LevelsInPack = there;
    EXPECT_EQ(Constants::HighestLevel(), highest) << configured;
  }
  engine::ResetPerRun();
}

TEST(Address, IsEmptyUntilSetAndNeverUnsafe) {
  engine::SetAssetsFolder(ASSETS_DIR);
  EXPECT_EQ(Address("Config"), "");
  SetAddress("Config", "http://example.com/brisklet.cfg");
  EXPECT_EQ(Address("Config"), "");
  SetAddress("Config", "https://example.com/brisklet.cfg");
  EXPECT_EQ(Address("Config"), "https://example.com/brisklet.cfg");
  engine::ResetPerRun();
  EXPECT_EQ(Address("Config"), "");
}

}  // namespace
}  // namespace game
