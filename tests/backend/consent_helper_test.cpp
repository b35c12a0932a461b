#include "backend/consent_helper.h"

#include <gtest/gtest.h>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/loop.h"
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
};

TEST_F(Consent, IsSentForEachAccountUntilTheServerConfirmsIt) {
  const auto records = [] { return engine::Preferences::Current().GetString("ConsentUsers"); };
  int accepted = 0;
  consent.AddConsentAcceptCallback([&] { ++accepted; });
  consent.AddConsentUser(0);
  consent.AddConsentUser(7);
  clock.SetUtcSeconds(1000);
  consent.ShowConsentPopup();
  EXPECT_EQ(accepted, 1);
  EXPECT_EQ(records(), "7:1000000:0");
  EXPECT_FALSE(consent.IsInitialConsentAccepted()) << "the player has no account";

  data.User.UserId = 8;
  clock.SetUtcSeconds(2000);
  consent.OnAcceptConsentPopup();
  EXPECT_EQ(accepted, 1) << "the callback must only be called once";
  consent.ConsumeConsentUser(7);
  consent.AddConsentUser(9);
  EXPECT_EQ(records(), "7:1000000:1,8:2000000:0,9::0");

  support::FakeGameServer server;
  for (int i = 0; i < 2; ++i) consent.TrySendCommandsAgain();
  for (int i = 0; i < 366; ++i) loop.Step();
  EXPECT_EQ(server.NextCommands(), std::vector{wire::MessageTypes::CONSENT_ADD_MSG});
  EXPECT_EQ(server.Body<wire::ConsentAddMessage>().userId, 8);
  server.Respond();
  EXPECT_TRUE(server.NextCommands().empty());
  engine::ResetPerRun();
}

TEST_F(Consent, DropsInvalidRecords) {
  engine::Preferences::Current().SetString("ConsentUsers", "0::0,x:5:0,9:5,3:y:0,4:5:0,,:::");
  engine::Preferences::Current().SetString("ConsentTimestamp", "6");
  consent.UpdateConsentUserTimestamps();
  EXPECT_EQ(engine::Preferences::Current().GetString("ConsentUsers"), "3:6:0,4:5:0");
}

}  // namespace
}  // namespace game
