#include "backend/consent_helper.h"

#include <gtest/gtest.h>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "shell/tessary_native_tools.h"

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
  std::vector<ConsentData> sent;
  consent.SendRequested.Subscribe([&](const std::vector<ConsentData>& records) { sent = records; });
  const auto send = [&] {
    sent.clear();
    consent.SendConsentData();
    std::string text;
    for (const ConsentData& record : sent) text += record.Text() + " ";
    return text;
  };
  int accepted = 0;
  consent.AddConsentAcceptCallback([&] { ++accepted; });
  consent.AddConsentUser(0);
  consent.AddConsentUser(7);
  EXPECT_EQ(send(), "") << "the player hasn't consented yet";
  clock.SetUtcSeconds(1000);
  consent.ShowConsentPopup();
  EXPECT_EQ(accepted, 1);
  EXPECT_EQ(send(), "7:1000000:0 ");
  EXPECT_FALSE(consent.IsInitialConsentAccepted()) << "the player has no account";

  data.User.UserId = 8;
  clock.SetUtcSeconds(2000);
  consent.OnAcceptConsentPopup();
  EXPECT_EQ(accepted, 1) << "the callback must only be called once";
  EXPECT_EQ(send(), "7:1000000:0 8:2000000:0 ");
  consent.ConsumeConsentUser(7);
  EXPECT_EQ(send(), "8:2000000:0 ");

  sent.clear();
  consent.TrySendCommandsAgain();
  consent.TrySendCommandsAgain();
  for (int i = 0; i < 366; ++i) loop.Step();
  EXPECT_EQ(sent.size(), 1u);
}

TEST_F(Consent, DropsInvalidRecords) {
  engine::Preferences::Current().SetString("ConsentUsers", "0::0,x:5:0,9:5,3:y:0,4:5:0,,:::");
  engine::Preferences::Current().SetString("ConsentTimestamp", "6");
  consent.UpdateConsentUserTimestamps();
  EXPECT_EQ(engine::Preferences::Current().GetString("ConsentUsers"), "3:6:0,4:5:0");
}

}  // namespace
}  // namespace game
