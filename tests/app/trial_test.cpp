#include "app/trial.h"

#include <gtest/gtest.h>

#include <fstream>

#include "app/game_run.h"
#include "data/user_id_helper.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "store/billing_facade.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

TEST(Trial, OverridesAddressesKeysAndTheAccount) {
  const support::TemporaryFolder folder;
  const auto write = [&](const char* text) {
    std::ofstream(folder.Path() / "mara.json") << text;
    return Trial(folder.Path() / "mara.json");
  };
  engine::MemoryFiles files;
  engine::Loop loop;
  const GameRun run;
  SetAddress("Store", "https://example.com/");

  const Trial trial =
      write(R"({"addresses": {"GameServer": "http://127.0.0.1:8470/"}, "keys": {"Adverts": "a1"},
                                "account": {"id": 5000000001, "token": "t"}, "certificates": "ours.pem"})");
  EXPECT_EQ(trial.Certificates, folder.Path() / "ours.pem");
  EXPECT_EQ(trial.DataFolder, folder.Path() / "mara.data");
  trial.Apply();
  EXPECT_EQ(Address("GameServer"), "http://127.0.0.1:8470/");
  EXPECT_EQ(Address("Store"), "https://example.com/") << "addresses that aren't in the file must not change";
  EXPECT_EQ(Key("Adverts"), "a1");
  EXPECT_EQ(Key("Analytics"), "");
  write(R"({"addresses": {"Facebook": "https://example.com"}, "keys": {"Facebook": "k"},
            "facebook": {"id": "9011", "token": "f"}})")
      .Apply();
  FacebookSession::Instance()->LogIn({}, [](bool cancelled) { EXPECT_FALSE(cancelled); });
  EXPECT_EQ(FacebookSession::Instance()->CurrentAccessToken()->UserId, "9011");
  EXPECT_EQ(UserIdHelper().UserId, 5000000001) << "the account must be stored";

  write(R"({"store": true})").Apply();
  EXPECT_FALSE(BillingFacade::Simulated) << "the open data doesn't belong to the trial";
  write("{}").Apply();
  EXPECT_EQ(UserIdHelper().Token, "t");
  for (const char* wrong : {"", "[]", R"({"adresses": {}})", R"({"keys": "a"})"})
    EXPECT_THROW(write(wrong), std::runtime_error) << wrong;
  EXPECT_THROW(Trial(folder.Path() / "missing.json"), std::runtime_error);
}

}  // namespace
}  // namespace game
