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

struct TrialTest : testing::Test {
  // Returns the trial that is described by a file with this content.
  Trial Write(const char* text) {
    std::ofstream(folder.Path() / "mara.json") << text;
    return Trial(folder.Path() / "mara.json");
  }

  const support::TemporaryFolder folder;
  engine::MemoryFiles files;
  engine::Loop loop;
  const GameRun run;
};

TEST_F(TrialTest, OverridesAddressesKeysAndTheAccount) {
  SetAddress("Store", "https://example.com/");
  const Trial trial =
      Write(R"({"addresses": {"GameServer": "http://127.0.0.1:8470/"}, "keys": {"Adverts": "a1"},
                "account": {"id": 5000000001, "token": "t"}, "certificates": "ours.pem"})");
  EXPECT_EQ(trial.Certificates, folder.Path() / "ours.pem");
  EXPECT_EQ(trial.DataFolder, folder.Path() / "mara.data");
  trial.Apply();
  EXPECT_EQ(Address("GameServer"), "http://127.0.0.1:8470/");
  EXPECT_EQ(Address("Store"), "https://example.com/") << "addresses that aren't in the file must not change";
  EXPECT_EQ(Key("Adverts"), "a1");
  EXPECT_EQ(Key("Analytics"), "");
  EXPECT_EQ(UserIdHelper().UserId, 5000000001) << "the account must be stored";

  Write("{}").Apply();
  EXPECT_EQ(UserIdHelper().Token, "t") << "a trial without an account must keep the last one";
}

TEST_F(TrialTest, ChoosesTheFacebookUser) {
  Write(R"({"addresses": {"Facebook": "https://example.com"}, "keys": {"Facebook": "k"},
            "facebook": {"id": "9011", "token": "f"}})")
      .Apply();
  FacebookSession::Instance()->LogIn({}, [](bool cancelled) { EXPECT_FALSE(cancelled); });
  EXPECT_EQ(FacebookSession::Instance()->CurrentAccessToken()->UserId, "9011");
}

TEST_F(TrialTest, SimulatesTheStoreOnlyWithDataOfItsOwn) {
  Write(R"({"store": true})").Apply();
  EXPECT_FALSE(BillingFacade::Simulated) << "the open data doesn't belong to the trial";
}

TEST_F(TrialTest, RejectsInvalidFiles) {
  for (const char* wrong : {"", "[]", R"({"adresses": {}})", R"({"keys": "a"})"})
    EXPECT_THROW(Write(wrong), std::runtime_error) << wrong;
  EXPECT_THROW(Trial(folder.Path() / "missing.json"), std::runtime_error);
}

}  // namespace
}  // namespace game
