#include "backend/consent_helper.h"

#include <gtest/gtest.h>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/per_run.h"
#include "engine/preferences.h"
#include "shell/tessary_native_tools.h"
#include "support/fake_game_server.h"
#include "wire/session_messages.h"

namespace game {
namespace {

struct Consent : testing::Test {
  engine::MemoryFiles files;
  engine::FakeClock clock;
  engine::Loop loop;
  PlayerData data;
  EditorTessaryNativeTools device;
  ConsentHelper consent;

  ~Consent() override { engine::ResetPerRun(); }

  // The stored records: account, time in milliseconds, and whether the server has confirmed the consent. The
  // time is missing until the player consents.
  static std::string Records() { return engine::Preferences::Current().GetString("ConsentUsers"); }
  static void SetRecords(const char* records) {
    engine::Preferences::Current().SetString("ConsentUsers", records);
  }
};

TEST_F(Consent, IsRecordedForEachAccount) {
  int accepted = 0;
  consent.AddConsentAcceptCallback([&] { ++accepted; });
  consent.AddConsentUser(0);
  consent.AddConsentUser(7);
  clock.SetUtcSeconds(1000);
  consent.ShowConsentPopup();
  EXPECT_EQ(accepted, 1);
  EXPECT_EQ(Records(), "7:1000000:0");
  EXPECT_FALSE(consent.IsInitialConsentAccepted()) << "the player has no account";

  data.User.UserId = 8;
  clock.SetUtcSeconds(2000);
  consent.OnAcceptConsentPopup();
  EXPECT_EQ(accepted, 1) << "the callback must only be called once";
  consent.ConsumeConsentUser(7);
  consent.AddConsentUser(9);
  EXPECT_EQ(Records(), "7:1000000:1,8:2000000:0,9::0");
}

TEST_F(Consent, IsSentAgainUntilTheServerConfirmsIt) {
  support::FakeGameServer server;
  data.User.UserId = 8;
  SetRecords("7:1000:1,8:1000:0,9::0");
  for (int i = 0; i < 2; ++i) consent.TrySendCommandsAgain();
  for (int i = 0; i < 10 * 60 && server.Requests().empty(); ++i) loop.Step();
  EXPECT_EQ(server.NextCommands(), std::vector{wire::MessageTypes::CONSENT_ADD_MSG});
  EXPECT_EQ(server.Body<wire::ConsentAddMessage>().userId, 8);
  server.Respond();
  EXPECT_TRUE(server.NextCommands().empty()) << "two failures must cause only one retry";
}

TEST_F(Consent, DropsInvalidRecords) {
  SetRecords("0::0,x:5:0,9:5,3:y:0,4:5:0,,:::");
  engine::Preferences::Current().SetString("ConsentTimestamp", "6");
  consent.UpdateConsentUserTimestamps();
  EXPECT_EQ(Records(), "3:6:0,4:5:0") << "only the accounts 3 and 4 are valid";
}

}  // namespace
}  // namespace game
