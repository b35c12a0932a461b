#include "shell/constants.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/value.h"
#include "shell/addresses.h"
#include "support/assets_folder.h"

namespace game {
namespace {

TEST(BriskletConfig, ReadsKnownValuesAndRejectsInvalidDocuments) {
  const BriskletConfig config = BriskletConfig::Parse(R"({"MaxLevel": 2000, "Other": [1]})");
  EXPECT_EQ(config.MaxLevel, 2000);
  EXPECT_EQ(BriskletConfig::Parse("{}").MaxLevel, 0);
  for (const char* broken :
       {"", "[]", "{\"MaxLevel\": \"many\"}", "{\"MaxLevel\": 1e20}", "{\"MaxLevel\": 5"})
    EXPECT_THROW(BriskletConfig::Parse(broken), engine::ValueError) << broken;
}

TEST(Address, IsEmptyUntilSetAndNeverUnsafe) {
  const support::AssetsFolder folder;
  std::ofstream(folder.Path() / "addresses.json") << R"({"Config": "", "Store": "https://example.com"})";
  EXPECT_EQ(Address("Store"), "") << "tests start without services";
  engine::ResetPerRun();
  LoadsServiceFiles = true;
  EXPECT_EQ(Address("Config"), "");
  EXPECT_EQ(Address("Store"), "https://example.com");
  SetAddress("Config", "http://example.com/brisklet.cfg");
  EXPECT_EQ(Address("Config"), "");
  SetAddress("Config", "http://127.0.0.1:80/");
  EXPECT_EQ(Address("Config"), "http://127.0.0.1:80/");
  for (const char* server : {"https://example.com", "https://example.com/"}) {
    SetAddress("Config", server);
    EXPECT_EQ(Address("Config", "sales"), "https://example.com/sales");
  }
  engine::ResetPerRun();
  EXPECT_EQ(Address("Config", "sales"), "");
  LoadsServiceFiles = false;
  engine::ResetPerRun();
}

TEST(Address, OfAnotherMachineNeedsHttps) {
  for (const char* safe :
       {"https://example.com/a", "http://localhost", "http://localhost/a:b", "http://127.0.0.1:8480/a"})
    EXPECT_TRUE(IsSafeAddress(safe)) << safe;
  for (const char* unsafe : {"", "http://example.com/", "file:///etc/passwd", "http://localhost.example.com/",
                             "http://localhost:80@example.com/", "http://127.0.0.1:a@example.com"})
    EXPECT_FALSE(IsSafeAddress(unsafe)) << unsafe;
}

}  // namespace
}  // namespace game
