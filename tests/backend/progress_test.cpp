// Synchronisation of the player's progress with the game server.
#include "backend/account_commands.h"
#include "backend/backend_test.h"
#include "backend/command_manager.h"
#include "backend/fb_connect_and_link_services.h"
#include "backend/game_reloader.h"
#include "backend/inventory_record.h"
#include "backend/progress_commands.h"
#include "backend/session_commands.h"
#include "backend/sync_full_command.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/paid_goods.h"
#include "data/preference_keys.h"
#include "data/support_helper.h"
#include "data/tessary_date_time.h"
#include "engine/preferences.h"
#include "levels/item_types.h"
#include "levels/level_record.h"
#include "shell/focus.h"
#include "shell/tessary_native_tools.h"
#include "social/social_session.h"
#include "store/purchased_goods.h"
#include "ui/force_update_message.h"
#include "ui/tessary_scene_manager.h"
#include "wire/chest_messages.h"

namespace game {
namespace {

using enum InventoryItemType;

struct ProgressTest : BackendTest {
  int Coins() const { return data.Inventory.GetItemAmount(InventoryItemType::Coins); }
  // Responds to all requests until the game sends this command, even if the game pauses in between.
  void RespondUntil(wire::MessageTypes command) {
    for (int waits = 0; server.NextCommands() != Types{command} && waits < 5;) {
      if (!server.Requests().empty()) {
        server.Respond();
        continue;
      }
      WaitForRetry();
      ++waits;
    }
  }
  // Makes the phone and the server agree on this number of coins. Call this before any other change.
  void AgreeOn(int coins) {
    data.Inventory.SetItemAmount(InventoryItemType::Coins, coins, true, true);
    RespondUntil(SYNC_INVENTORY_MSG);
    server.Respond({.syncId = 1});
  }
  // `syncId`: the server's change counter. `lastDevice`: device that made the last change.
  void SetPingReply(int syncId, const std::string& lastDevice) {
    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, syncId, lastDevice, 0, {}});
  }
};

// --- Balances and daily bonus ---

TEST_F(ProgressTest, ResendsBalancesThatChangedDuringTheRequest) {
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 100);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true);
  server.Respond();
  EXPECT_TRUE(data.Inventory.AreThereUnsyncedItems());
  data.Inventory.AddItemAmount(Hammer, 1, true);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 70);
  server.Respond();
  EXPECT_FALSE(data.Inventory.AreThereUnsyncedItems());
}

TEST_F(ProgressTest, SendsOpenedChestsUntilTheServerKnowsTheLatest) {
  data.Levels.SaveOrUpdateLevel(9, 100, 3);
  data.Chests.UpdateLevelTavoChestId();
  EXPECT_EQ(server.Body<wire::SyncChestMessage>().chests.value().tavoChest, 10);
  data.Levels.SaveOrUpdateLevel(20, 100, 3);
  data.Chests.UpdateLevelTavoChestId();
  server.Respond();
  EXPECT_FALSE(data.Chests.IsTavoChestSynced());
  EXPECT_EQ(server.Body<wire::SyncChestMessage>().chests.value().tavoChest, 21);
  server.Respond();
  EXPECT_TRUE(data.Chests.IsTavoChestSynced());
}

TEST_F(ProgressTest, KeepsADailyBonusClaimUntilTheServerResponds) {
  data.DailyBonus.WaitForClaim();
  data.DailyBonus.ClaimDailyBonusClicked(Hammer, 1);
  RespondUntil(DAILY_CLAIM_MSG);
  server.Respond({.Result = engine::HttpResult::ConnectionTimedOut});
  EXPECT_TRUE(data.DailyBonus.IsDailyBonusWaitingForClaim());
  server.Reply(DAILY_CLAIM_MSG, wire::DailyClaimResponseMessage{.success = 1});
  BackendCaller::Send<DailyClaimCommand>();
  RespondUntil(DAILY_CLAIM_MSG);
  server.Respond();
  EXPECT_FALSE(data.DailyBonus.IsDailyBonusWaitingForClaim());

  data.DailyBonus.WaitForClaim();
  server.Refuse(DAILY_CLAIM_MSG, RESULT_FAIL_GENERIC);
  BackendCaller::Send<DailyClaimCommand>();
  RespondUntil(DAILY_CLAIM_MSG);
  server.Respond();
  EXPECT_FALSE(data.DailyBonus.IsDailyBonusWaitingForClaim())
      << "a refused claim must not block the next bonus";
}

TEST_F(ProgressTest, SendsMissingProgressWhenTheMapOpens) {
  TessarySceneManager::CurrentScene = Scenes::Map;
  data.SyncProperties.UpdateOrCreateValueByKey(KeyTavoChest, "10", false);
  server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, 0, "skip", 0, {}});
  CommandManager::SendGameStartCommands();
  Types requested;
  for (Types next; !(next = server.NextCommands()).empty(); server.Respond())
    requested.insert(requested.end(), next.begin(), next.end());
  EXPECT_EQ(std::ranges::count(requested, SYNC_CHEST_MSG), 1);
}

// --- Full synchronisation ---

wire::SyncFullResponseMessage ServerProgress() {
  return {
      .levelProgress = {{3, 10, 1}, {9, 20, 2}, {5, 30, 3}},
      .inventory = wire::InventoryMetaData{.coins = 50, .hammer = 1, .life = 4, .lifeTime = "0 1577836800"},
      .serverTime = 1577836800000};
}

TEST_F(ProgressTest, AdoptsTheServersProgressInASynchronisation) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 900, true, false);
  auto reply = ServerProgress();
  reply.deltaInventory = wire::InventoryMetaData{.coins = 25, .hammer = -3, .life = 3};
  server.Reply(SYNC_FULL_MSG, reply);
  std::optional<bool> clientChosen;
  BackendCaller::Send<SyncFullCommand>([&](bool, bool chosen) { clientChosen = chosen; });
  EXPECT_EQ(server.Body<wire::SyncFullMessage>().levelProgress.at(0).levelNo, 12);
  server.Respond();
  EXPECT_EQ(clientChosen, false);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 9);
  EXPECT_FALSE(data.Levels.GetLevelEntity(3).Id);
  EXPECT_EQ(Coins(), 75);
  EXPECT_EQ(data.Inventory.GetItemAmount(Hammer), 0);
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 5);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 75)
      << "the server must receive the sum";
}

TEST_F(ProgressTest, KeepsChangesMadeDuringASynchronisation) {
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, false);
  server.Reply(SYNC_FULL_MSG, ServerProgress());
  BackendCaller::Send<SyncFullCommand>();
  server.Next();
  data.Inventory.AddItemAmount(InventoryItemType::Coins, 500, false);
  data.Levels.SaveOrUpdateLevel(10, 700, 2);
  server.Respond();
  EXPECT_EQ(Coins(), 550);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 10);
  EXPECT_TRUE(data.Levels.AreThereUnSyncedLevelsCount());
}

// The store doesn't deliver a finished purchase again, so the game must not lose the goods.
TEST_F(ProgressTest, KeepsPurchasesWhateverBalancesTheServerSends) {
  struct Case {
    const char* Name;
    bool IsMissing;
    int ClientChosen, ServerCoins, Coins;
  };
  for (const Case& test : {Case{"another device has changed the account", false, 0, 50, 550},
                           {"this device's progress is kept", false, 1, 600, 600},
                           {"this device has switched to the account", true, 0, 50, 650}}) {
    SCOPED_TRACE(test.Name);
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, false);
    if (test.IsMissing) data.User.MarkProgressMissing();
    GrantPurchase(test.Name, "", {{InventoryItemType::Coins, 500}});
    wire::SyncFullResponseMessage reply{
        .inventory = wire::InventoryMetaData{.coins = test.ServerCoins, .userType = test.ClientChosen}};
    reply.clientChosen = test.ClientChosen;
    server.Reply(SYNC_FULL_MSG, reply);
    BackendCaller::Send<SyncFullCommand>();
    RespondUntil(SYNC_FULL_MSG);
    server.Respond();
    EXPECT_EQ(Coins(), test.Coins);
    EXPECT_TRUE(data.Inventory.IsUserTypeExists(UserType::USER_TYPE_PAID));
    while (!server.NextCommands().empty()) server.Respond();
    EXPECT_FALSE(data.Inventory.AreThereUnsyncedItems()) << "the server must receive the sum";

    server.Reply(SYNC_FULL_MSG,
                 wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 70}});
    BackendCaller::Send<SyncFullCommand>();
    while (!server.NextCommands().empty()) server.Respond();
    EXPECT_EQ(Coins(), 70) << "confirmed goods must not be given again";
  }
}

// Both phones have made progress since this phone was last online.
TEST_F(ProgressTest, MergesTheProgressOfTwoPhones) {
  AgreeOn(100);
  GrantPurchase("1", "", {{InventoryItemType::Coins, 500}, {Hammer, 1}});
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 90, false);
  data.Levels.SaveOrUpdateLevel(31, 1000, 3);
  data.Chests.UpdateLevelTavoChestId();
  while (!server.Next().messages.empty()) server.Respond({.Result = engine::HttpResult::Error});

  const int levelOfNewerGame = HighestPlayableLevel() + 20;
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .levelProgress = {{levelOfNewerGame, 1, 1}},
                                  .inventory = wire::InventoryMetaData{.coins = 1100, .rocket = 2, .life = 5},
                                  .chests = wire::ChestMetaData{.tavoChest = 20}});
  // The phone synchronises twice, because the first response is lost. The second time, the server reports
  // this phone as the latest device.
  for (const bool isLost : {true, false}) {
    const std::string last = isLost ? "tablet" : data.User.DeviceId;
    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, isLost ? 4 : 5, last, 0, {}});
    SyncFullCommand::Synchronise({});
    RespondUntil(SYNC_FULL_MSG);
    EXPECT_TRUE(server.Body<wire::SyncFullMessage>().levelProgress.empty())
        << "if it sent levels, this phone's balances would be chosen";
    isLost ? server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true})
           : server.Respond({.syncId = 6});
  }
  EXPECT_EQ(Coins(), 1100 + 500 - 90);
  EXPECT_EQ(data.Inventory.GetItemAmount(Hammer), 1);
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 2);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), levelOfNewerGame);
  EXPECT_EQ(data.Levels.GetUnSyncedLevels().at(0).LevelNo, 31) << "the level has to be sent afterwards";
  EXPECT_EQ(data.Chests.GetCurrentTavoChestLevel(), 32);
}

// The player has used an older version of the game. That version has updated the change counter, but not the
// records that were added in later versions.
TEST_F(ProgressTest, HandlesChangesByAnOlderVersionOnThisPhone) {
  struct Case {
    const char* Name;
    bool IsFirstUpdate;
    const char* LastDevice;
    int Coins;
  };
  const std::string thisPhone = data.User.DeviceId;
  for (const Case& test :
       {Case{"updated; no other device was used", true, thisPhone.c_str(), 600},
        {"downgraded and updated; no other device was used", false, thisPhone.c_str(), 600},
        {"downgraded and updated; a tablet was used", false, "tablet", 700}}) {
    SCOPED_TRACE(test.Name);
    data.FastProperties.SetSyncId(1);
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
    RespondUntil(SYNC_INVENTORY_MSG);
    server.Respond({.syncId = 2});
    // The older version has reported a balance of 600 coins to the server.
    data.SimpleProperties.UpdateOrCreateValueByKey(KeySyncId, "5");
    if (test.IsFirstUpdate) data.SimpleProperties.DeleteByKey(KeyConfirmedSyncId);
    data.Database.CacheInvalidated();
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 600, false, false);
    data.Upgrade.CheckVersionUpgrade();

    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, 6, test.LastDevice, 0, {}});
    wire::SyncFullResponseMessage reply{.inventory = wire::InventoryMetaData{.coins = test.Coins}};
    reply.clientChosen = test.LastDevice == thisPhone;
    server.Reply(SYNC_FULL_MSG, reply);
    SyncFullCommand::Synchronise({});
    RespondUntil(SYNC_FULL_MSG);
    server.Respond({.syncId = 7});
    EXPECT_EQ(Coins(), test.Coins);
    EXPECT_EQ(data.User.DeviceId, thisPhone);
    while (!server.NextCommands().empty()) server.Respond();
  }
}

TEST_F(ProgressTest, ReturnsBalancesOfANewerVersionUnchanged) {
  auto reply = ServerProgress();
  reply.inventory->UnknownFields = "\x98\x06\x05";  // field 99: 5
  server.Reply(SYNC_FULL_MSG, reply);
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  data.Inventory.AddItemAmount(Hammer, 1, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory->UnknownFields, "\x98\x06\x05");
}

TEST_F(ProgressTest, SubtractsSpentCoinsOnceAfterALostResponse) {
  AgreeOn(1000);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 900, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  data.Inventory.AddItemAmount(InventoryItemType::Coins, 7, false);

  server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, 4, "tablet", 0, {}});
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 100}});
  SyncFullCommand::Synchronise({});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 5});
  EXPECT_EQ(Coins(), 107);
}

// The network delivers the request twice, and the phone receives the response to the second copy.
TEST_F(ProgressTest, CountsARequestOnceIfItArrivesTwice) {
  AgreeOn(2200);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 200, false);
  data.Inventory.AddItemAmount(Hammer, 3, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .inventory = server.Body<wire::SyncInventoryMessage>().inventory});
  wire::Response refusal{.resultCode = RESULT_OUT_OF_SYNC, .syncId = 2, .lastDeviceId = data.User.DeviceId};
  SetPingReply(2, data.User.DeviceId);
  server.Respond(refusal);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true);
  const auto refuseUntilFull = [&] {
    for (int i = 0; i < 5 && server.NextCommands() != Types{SYNC_FULL_MSG}; ++i) {
      if (server.NextCommands() == Types{PING_MSG})
        server.Respond();
      else
        server.Respond(refusal);
    }
    ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
  };
  refuseUntilFull();
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});

  refusal.syncId = 3, refusal.lastDeviceId = data.User.DeviceId;
  SetPingReply(3, data.User.DeviceId);
  std::optional<bool> wasClientChosen;
  SyncFullCommand::Synchronise([&](bool, bool clientChosen) { wasClientChosen = clientChosen; });
  refuseUntilFull();
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 1970);
  EXPECT_EQ(data.Inventory.GetItemAmount(Hammer), 3);
  EXPECT_EQ(wasClientChosen, true) << "the player must not be thrown out of a level";
}

TEST_F(ProgressTest, CountsAPurchaseOnceIfItsRequestArrivesTwice) {
  AgreeOn(100);
  GrantPurchase("1", "", {{InventoryItemType::Coins, 30}});
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .inventory = server.Body<wire::SyncInventoryMessage>().inventory});
  SetPingReply(3, data.User.DeviceId);
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  SyncFullCommand::Synchronise([](bool, bool) {});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 130);
}

// Tests two cases in which the server has the same balances as this device. In one, the player has gained the
// same amount on another device. In the other, the server has accepted this device's balances, but the
// response was lost.
TEST_F(ProgressTest, CountsGainsOfBothPhonesButALostResponseOnlyOnce) {
  AgreeOn(100);
  for (const bool isRefused : {true, false})
    for (const char* purchase : {"", "paid"}) {
      SCOPED_TRACE(testing::Message() << "refused: " << isRefused << " " << purchase);
      const int before = Coins();
      if (*purchase)
        GrantPurchase(purchase + std::to_string(isRefused), "", {{InventoryItemType::Coins, 30}});
      else
        data.Inventory.AddItemAmount(InventoryItemType::Coins, 30, true);
      RespondUntil(SYNC_INVENTORY_MSG);
      const int number = server.Next().syncId + (isRefused ? 1 : 2);
      server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                      .inventory = server.Body<wire::SyncInventoryMessage>().inventory});
      SetPingReply(number, "tablet");
      if (isRefused)
        server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = number, .lastDeviceId = "tablet"});
      else
        server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
      SyncFullCommand::Synchronise([](bool, bool) {});
      RespondUntil(SYNC_FULL_MSG);
      server.Respond({.syncId = number + 1});
      EXPECT_EQ(Coins(), before + (isRefused ? 60 : 30));
      while (!server.NextCommands().empty()) server.Respond({.syncId = number + 2});
    }
}

TEST_F(ProgressTest, KeepsAPurchaseAfterALostResponseIfATabletIsUsed) {
  AgreeOn(1000);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 900, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});  // processed by the server
  {
    const HeldCoins coins = GrantPurchase("1", "", {{InventoryItemType::Coins, 1000}});
  }
  data.Inventory.ForceSyncServerNow();
  SetPingReply(2, data.User.DeviceId);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 2, .lastDeviceId = data.User.DeviceId});
  RespondUntil(SYNC_INVENTORY_MSG);
  EXPECT_EQ(server.Next().syncId, 2);
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});  // never arrives
  SetPingReply(3, "tablet");
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 100}});
  SyncFullCommand::Synchronise([](bool, bool) {});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 1100);
}

// The response to the purchase is lost. The game learns only from the server's change counter that the
// purchase has arrived.
TEST_F(ProgressTest, CountsAPurchaseOnceIfOnlyTheCounterHasConfirmedIt) {
  AgreeOn(100);
  for (const bool isRepeated : {false, true}) {
    SCOPED_TRACE(isRepeated);
    const int before = Coins();
    GrantPurchase(isRepeated ? "2" : "1", "", {{InventoryItemType::Coins, 1000}});
    RespondUntil(SYNC_INVENTORY_MSG);
    const auto serverBalances = server.Body<wire::SyncInventoryMessage>().inventory;
    const int number = server.Next().syncId + 1;
    server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});  // processed by the server
    SetPingReply(number, data.User.DeviceId);
    if (isRepeated) {
      data.Inventory.ForceSyncServerNow();
      RespondUntil(SYNC_INVENTORY_MSG);
      server.Respond(
          {.resultCode = RESULT_OUT_OF_SYNC, .syncId = number, .lastDeviceId = data.User.DeviceId});
      RespondUntil(SYNC_INVENTORY_MSG);
      server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});  // never arrives
    } else {
      BackendCaller::Send<PingCommand>();
      RespondUntil(PING_MSG);
      server.Respond();
    }
    SetPingReply(number + 1, "tablet");  // the tablet was opened, but nothing was gained on it
    server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{.inventory = serverBalances});
    SyncFullCommand::Synchronise([](bool, bool) {});
    RespondUntil(SYNC_FULL_MSG);
    server.Respond({.syncId = number + 2});
    EXPECT_EQ(Coins(), before + 1000);
    while (!server.NextCommands().empty()) server.Respond({.syncId = number + 3});
  }
}

TEST_F(ProgressTest, SubtractsSpentCoinsEvenIfACopyOfThisPhoneWasUsed) {
  const std::string device = data.User.DeviceId;
  AgreeOn(100);
  data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  SetPingReply(4, device);
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 300}});
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 4, .lastDeviceId = device});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 5});
  EXPECT_EQ(Coins(), 270);
}

TEST_F(ProgressTest, GrantsStartingCoinsIfTheServerHasNoBalances) {
  data.Inventory.Reset();
  data.User.MarkProgressMissing();
  BackendCaller::Send<SyncFullCommand>();
  wire::SyncFullResponseMessage reply{.inventory = server.Body<wire::SyncFullMessage>().inventory};
  reply.clientChosen = 1;
  server.Reply(SYNC_FULL_MSG, reply);
  server.Respond();
  EXPECT_EQ(Coins(), data.Inventory.DefaultUserCoins);
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), data.Inventory.DefaultUserLife);
}

TEST_F(ProgressTest, ConfirmsAPurchaseEvenIfAnotherFollowsDuringTheSync) {
  GrantPurchase("1", "", {{InventoryItemType::Coins, 500}});
  RespondUntil(SYNC_INVENTORY_MSG);
  GrantPurchase("2", "", {{InventoryItemType::Coins, 30}});
  server.Respond();
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.inventory = wire::InventoryMetaData{.coins = 600}});
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(Coins(), 630);
}

TEST_F(ProgressTest, GrantsNoStartingCoinsWhileTheAccountsBalancesAreMissing) {
  data.Inventory.Reset();
  data.User.MarkProgressMissing();
  data.Inventory.SetInitialValues();
  server.Reply(SYNC_FULL_MSG, ServerProgress());
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(Coins(), 50);
}

// If this device sent its levels, the server might replace the account's balances with those of this device.
TEST_F(ProgressTest, SendsNoLevelsWhileTheAccountsBalancesAreMissing) {
  data.User.MarkProgressMissing();
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  server.Reply(SYNC_FULL_MSG, ServerProgress());
  BackendCaller::Send<SyncFullCommand>();
  EXPECT_TRUE(server.Body<wire::SyncFullMessage>().levelProgress.empty());
  server.Respond();
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 12);
  EXPECT_TRUE(data.Levels.AreThereUnSyncedLevelsCount());
}

// After a lost response, the phone's change counter is one behind the server's. The phone has to update its
// counter before it synchronises: if it were two behind, the server would consider the phone out of date.
TEST_F(ProgressTest, UpdatesTheCounterBeforeASynchronisation) {
  data.FastProperties.SetSyncId(4);
  data.FastProperties.SetResponsePending(true);
  for (int i = 0; i < 2; ++i) SyncFullCommand::Synchronise({});
  for (const int number : {5, 6}) {
    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, number, data.User.DeviceId, 0, {}});
    ASSERT_EQ(server.NextCommands(), Types{PING_MSG});
    server.Respond();
    ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG}) << "no other request may come in between";
    EXPECT_EQ(server.Next().syncId, number);
    server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  }
}

// If two responses in a row are lost, the server may have only the balances from the first request. Coins
// gained since then must not be lost.
TEST_F(ProgressTest, KeepsCoinsGainedBetweenTwoLostResponses) {
  StoreConfirmedBalances({.coins = 1000});
  StoreSentBalances({.coins = 100});
  data.FastProperties.SetResponsePending(true);
  StoreSentBalances({.coins = 600, .userType = 1});
  EXPECT_EQ(ConfirmedBalances({})->coins, 100);
  EXPECT_EQ(ConfirmedBalances({})->userType, 0) << "the server doesn't know of the purchase either";
  data.FastProperties.SetResponsePending(false);
  EXPECT_EQ(ConfirmedBalances({})->coins, 1000);
  StoreSentBalances({.coins = 600});
  data.FastProperties.SetResponsePending(true);
  EXPECT_EQ(ConfirmedBalances({})->coins, 600) << "balances that never arrived must not count";
}

TEST_F(ProgressTest, IgnoresAnIncompleteSynchronisation) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  auto reply = ServerProgress();
  reply.inventory.reset();
  reply.deltaInventory = wire::InventoryMetaData{.coins = 25};
  server.Reply(SYNC_FULL_MSG, reply);
  std::optional<bool> success;
  BackendCaller::Send<SyncFullCommand>([&](bool ok, bool) { success = ok; });
  server.Next();
  server.Respond();
  EXPECT_EQ(success, false);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 12);
}

TEST_F(ProgressTest, ReloadsTheMapForNewProgressAndRefundsTheInterruptedLevel) {
  data.Inventory.SetInitialValues();
  data.Levels.SaveOrUpdateLevel(11, 100, 3);
  *LevelBuilder::OpenedAttempt = {.LevelNo = 12, .SpecialItems = {ItemType::Rocket}};
  TessarySceneManager::Load(Scenes::GamePlay);
  Steps(60);
  ASSERT_TRUE(LevelBuilder::ActiveLevel()->Attempt.HasTakenLife);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyCrownRushBackup, "5:3");
  auto reply = ServerProgress();
  reply.inventory->life = 3;
  reply.inventory->lifeTime = data.Lives.GetSyncTime();
  reply.inventory->rocket = 1;
  server.Reply(SYNC_FULL_MSG, reply);
  BackendCaller::Send<SyncFullCommand>(GameReloader::ReloadMapIfNeeded);
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 3);
  for (int i = 0; i < 600 && data.Inventory.GetItemAmount(Life) == 3; ++i) Steps(1);
  Level& level = *LevelBuilder::ActiveLevel();
  for (const Goal& goal : level.Goals)
    while (goal.Count > 0) level.DecreaseGoal(goal.Type);
  Steps(600);
  EXPECT_EQ(loop.SceneName(), "NewMapScene");
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 4) << "a win behind the loading screen must not count";
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 1) << "the chosen booster must not be charged";
  EXPECT_EQ(data.SimpleProperties.FindValueByKey(std::string(KeyCrownRush) + "7"), "5:3");
}

TEST_F(ProgressTest, ChargesNoBoostersToAnAccountThatHasJustSignedIn) {
  data.Inventory.SetItemAmount(Rocket, 1, false, false);
  *LevelBuilder::OpenedAttempt = {.LevelNo = 12, .SpecialItems = {ItemType::Rocket}};
  TessarySceneManager::Load(Scenes::GamePlay);
  Steps(60);
  data.User.UserId = 99;
  GameReloader::ReloadMap();
  Steps(600);
  EXPECT_EQ(loop.SceneName(), "NewMapScene");
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 1);
}

// --- Ping ---

TEST_F(ProgressTest, SynchronisesIfAPingShowsADifference) {
  struct Case {
    const char* Name;
    int SyncId;
    std::string Device;
    bool IsFull;
  } cases[] = {{"no difference", 4, data.User.DeviceId, false},
               {"a response was lost", 5, "skip", false},
               {"a copy of this phone, or a server that counts pings", 5, data.User.DeviceId, true},
               {"this phone is two behind", 6, "skip", true},
               {"this phone is one ahead", 3, "skip", true},
               {"another device was used", 4, "tablet", true}};
  for (const Case& test : cases) {
    TessarySceneManager::CurrentScene = Scenes::Map;
    data.FastProperties.SetSyncId(4);
    clock.Advance(100);
    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, test.SyncId, test.Device, 0, {}});
    BackendCaller::Send<PingCommand>();
    ASSERT_EQ(server.NextCommands(), Types{PING_MSG}) << test.Name;
    server.Respond({.syncId = test.SyncId});
    const Types next = server.NextCommands();
    EXPECT_EQ(next.at(0), test.IsFull ? PING_MSG : GET_INFO_MSG) << test.Name;
    while (!server.Next().messages.empty()) server.Respond({.Result = engine::HttpResult::Error});
  }
}

TEST_F(ProgressTest, FollowsTheFlagsInThePingsResponse) {
  struct : EditorTessaryNativeTools {
    std::string Backup = "an account";
    void WriteDataToCloud(std::string_view, std::string_view value) override { Backup = value; }
  } device;
  using Flags = wire::ServerCommandFlags;
  for (const int flag : {Flags::ClearCloudBackup, Flags::ShowHelpDesk, Flags::UseSingleConnection,
                         Flags::AllowNotifications}) {
    device.Backup = "an account";
    server.Reply(PING_MSG, wire::PingResponseMessage{1577836800000, 0, "", flag, {}});
    BackendCaller::Send<PingCommand>();
    server.Respond();
    EXPECT_EQ(device.Backup.empty(), flag == Flags::ClearCloudBackup);
    EXPECT_EQ(SupportHelper::IsHelpDeskEnabledByBackend, flag == Flags::ShowHelpDesk);
    EXPECT_EQ(SocialSession::SingleConnectionEndpoint, flag == Flags::UseSingleConnection);
    EXPECT_EQ(engine::Preferences::Current().GetInt(PreferenceKeys::NOTIFICATIONS_FLAG),
              flag == Flags::AllowNotifications);
    while (!server.Next().messages.empty()) server.Respond({.Result = engine::HttpResult::Error});
  }
}

// The synchronisation has failed on this device, but the server considers the device up to date.
TEST_F(ProgressTest, RetriesASynchronisationThatFailedOnThisPhone) {
  TessarySceneManager::CurrentScene = Scenes::Map;
  data.FastProperties.SetSyncId(4);
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, false);
  server.Refuse(SYNC_FULL_MSG, RESULT_FAIL_GENERIC);
  BackendCaller::Send<SyncFullCommand>();
  ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
  server.Respond({.syncId = 8});

  SetPingReply(8, data.User.DeviceId);
  BackendCaller::Send<PingCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 9});

  BackendCaller::Send<SyncInventoryCommand>();
  ASSERT_EQ(server.NextCommands(), Types{SYNC_INVENTORY_MSG});
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 9, .lastDeviceId = data.User.DeviceId});
  RespondUntil(SYNC_FULL_MSG);
  EXPECT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG}) << "old balances must never replace newer ones";
}

// The server had confirmed level 15 and 6,000 coins, and was then restored from an older backup. In one case,
// the player has also used a tablet since then.
TEST_F(ProgressTest, SendsEverythingAgainAfterTheServerWasRestored) {
  struct Case {
    const char* Name;
    int SyncId;
    std::string LastDevice;
    int Level, Coins, Expected, ClientChosen = 0;
  };
  const std::string thisPhone = data.User.DeviceId;
  for (const Case& test :
       {Case{"nobody has played since", 5, thisPhone, 10, 1000, 6070},
        {"this phone had spent coins", 5, thisPhone, 10, 9000, 9000},
        {"the server's coins are invalid", 5, thisPhone, 10, std::numeric_limits<int>::min(), 6070},
        {"a tablet has made more changes than this phone", 12, "tablet", 11, 1300, 6070},
        {"only the levels are older", 9, thisPhone, 10, 6070, 6070, 1}}) {
    SCOPED_TRACE(test.Name);
    data.FastProperties.SetSyncId(9);
    data.Levels.SaveOrUpdateLevel(15, 1000, 3);
    data.Levels.MarkLevelsSynced(data.Levels.GetUnSyncedLevels());
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 6000, false, false);
    data.Inventory.SetItemAmount(Life, 5, false, false);
    data.Inventory.MarkInventoriesAsSynced();
    StoreConfirmedBalances(LocalBalances());
    data.Inventory.AddItemAmount(InventoryItemType::Coins, 70, false);

    SetPingReply(test.SyncId, test.LastDevice);
    wire::SyncFullResponseMessage reply{.levelProgress = {{test.Level, 1, 1}},
                                        .inventory = wire::InventoryMetaData{.coins = test.Coins, .life = 5}};
    reply.clientChosen = test.ClientChosen;
    server.Reply(SYNC_FULL_MSG, reply);
    std::optional<bool> wasClientChosen;
    SyncFullCommand::Synchronise([&](bool, bool clientChosen) { wasClientChosen = clientChosen; });
    RespondUntil(SYNC_FULL_MSG);
    server.Respond({.syncId = test.SyncId + 1});
    EXPECT_EQ(Coins(), test.Expected);
    EXPECT_EQ(wasClientChosen, test.Coins < 9000) << "only new progress may reload the map";
    EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 15);
    EXPECT_EQ(data.Levels.GetUnSyncedLevels().at(0).LevelNo, 15);
    EXPECT_EQ(data.FastProperties.SyncId(), test.SyncId + 1);
    if (test.Expected != test.Coins) {
      RespondUntil(SYNC_INVENTORY_MSG);
      EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, test.Expected);
    }
    while (!server.NextCommands().empty()) server.Respond();
  }
}

// The server keeps reporting a difference, because it reads its change counter from a replica that lags
// behind, or omits the counter. That must not cause an endless loop.
TEST_F(ProgressTest, DoesntFloodAServerThatNeverAgrees) {
  TessarySceneManager::CurrentScene = Scenes::Map;
  SetPingReply(3, data.User.DeviceId);
  data.FastProperties.SetSyncId(4);
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
  int calls = 0;
  for (int second = 0; second < 120; ++second) {
    clock.Advance(1);
    Steps(60);
    while (!server.Next().messages.empty()) {
      ++calls;
      const bool isChange =
          server.NextCommands().back() != PING_MSG && server.NextCommands() != Types{SYNC_FULL_MSG};
      if (server.NextCommands() == Types{SYNC_FULL_MSG}) {
        wire::SyncFullResponseMessage reply{.inventory = server.Body<wire::SyncFullMessage>().inventory};
        reply.clientChosen = 1;
        server.Reply(SYNC_FULL_MSG, reply);
      }
      if (isChange)
        server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 3, .lastDeviceId = data.User.DeviceId});
      else
        server.Respond({.syncId = 4});
    }
  }
  EXPECT_LT(calls, 100);
}

// If the server counts every request as a change, the game assumes that another device keeps changing the
// account. The resulting synchronisations must not end the level.
TEST_F(ProgressTest, InterruptsNoLevelIfTheServerCountsEveryRequest) {
  TessarySceneManager::CurrentScene = Scenes::GamePlay;
  data.Inventory.SetInitialValues();
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{.inventory = LocalBalances()});
  for (int count = 0, i = 0; i < 3; ++i, WaitForRetry()) {
    BackendCaller::Send<PingCommand>();
    while (!server.Next().messages.empty()) {
      SetPingReply(++count, data.User.DeviceId);
      server.Respond({.syncId = count, .lastDeviceId = data.User.DeviceId});
    }
  }
  Steps(600);
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::GamePlay);
}

TEST_F(ProgressTest, IgnoresResponsesFromBeforeAPause) {
  server.Reply(PING_MSG, wire::PingResponseMessage{.serverTime = 1577836800000, .syncId = 9});
  BackendCaller::Send<PingCommand>();
  server.Next();
  ++*FocusCounter;
  server.Respond();
  EXPECT_FALSE(TessaryDateTime::IsSet());
  EXPECT_TRUE(server.Next().messages.empty());
}

// Tests a ping without a response, and a ping whose response lacks the server's time.
TEST_F(ProgressTest, RetriesAFailedPingTwice) {
  TessarySceneManager::CurrentScene = Scenes::Map;
  for (const bool responds : {false, true}) {
    BackendCaller::Send<PingCommand>();
    int pings = 0;
    for (int i = 0; i < 100; ++i) {
      loop.Step();
      if (server.Requests().empty()) continue;
      pings += server.Requests().front().Request.Method == engine::HttpRequest::Kind::Post;
      responds ? server.Respond() : server.Respond({.Result = engine::HttpResult::Error});
    }
    EXPECT_EQ(pings, 3) << responds;
  }
}

// --- Consent ---

TEST_F(ProgressTest, AsksForAnUpdateWhileTheServerRequiresANewerVersion) {
  const auto isUpdateRequired = [&](int32_t oldestVersion) {
    server.Reply(GET_INFO_MSG, wire::GetInfoResponseMessage{
                                   .clientInfo = wire::ClientInfo{.forceMinAndroidVersion = oldestVersion},
                                   .serverVersion = "1"});
    BackendCaller::Send<GetInfoCommand>();
    server.Next();
    server.Respond();
    return ForceUpdateMessageWasDisplayingBefore();
  };
  EXPECT_FALSE(isUpdateRequired(3257));
  EXPECT_TRUE(isUpdateRequired(99999));
  EXPECT_FALSE(isUpdateRequired(0));
}

TEST_F(ProgressTest, SendsAConsentUntilTheServerHasConfirmedIt) {
  run.Consent.OnAcceptConsentPopup();
  RespondUntil(CONSENT_ADD_MSG);
  EXPECT_EQ(server.Body<wire::ConsentAddMessage>().userId, 7);
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  Steps(6 * 60);
  RespondUntil(CONSENT_ADD_MSG);
  server.Reply(CONSENT_ADD_MSG, wire::ConsentAddResponseMessage{7, {}});
  server.Respond();
  run.Consent.SendConsentData();
  EXPECT_TRUE(server.NextCommands().empty());
}

// --- Switching accounts ---

TEST_F(ProgressTest, SwitchesToTheAccountOfATicket) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  struct Case {
    const char* Result;
    bool Links;
  };
  for (const Case& test :
       {Case{"no such ticket", false}, {"ok 9", false}, {"ok nine token", false}, {"ok 9 new", true}}) {
    std::optional<bool> linked;
    server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{test.Result, {}});
    server.Reply(SYNC_FULL_MSG, ServerProgress());
    BackendCaller::Send<LinkDeviceLoginCommand>("123456", [&](bool ok) { linked = ok; });
    EXPECT_EQ(server.Body<wire::LinkDeviceLoginMessage>().linkTicket, "123456");
    server.Respond();
    EXPECT_EQ(data.User.UserId, test.Links ? 9 : 7) << test.Result;
    if (test.Links) {
      RespondUntil(SYNC_FULL_MSG);
      server.Respond();
    }
    EXPECT_EQ(linked, test.Links) << test.Result;
  }
  EXPECT_EQ(data.User.Token, "new");
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 9);
}

// The player has paid, but uninstalled the game before the store delivered the goods. After the
// reinstallation, the store delivers them to a new account. Then the player switches back to the previous
// account.
TEST_F(ProgressTest, MovesALatePurchaseToABeginnersPreviousAccount) {
  PaidGoods::Record({{InventoryItemType::Coins, 500}});
  wire::FacebookConnectResponseMessage reply{.newFBUser = 2};
  reply.user = wire::UserMetaData{.userId = 9, .token = "nine", .fbId = "9001", .fbToken = "secret"};
  server.Reply(FB_CONNECT_MSG, reply);
  for (const int64_t account : {9, 10}) {
    reply.user->userId = account;
    server.Reply(FB_CONNECT_MSG, reply);
    BackendCaller::Send<ConnectToFacebookCommand>("secret", ConnectToFacebookCommand::CompletionCallback());
    RespondUntil(FB_CONNECT_MSG);
    server.Respond();
    ASSERT_EQ(data.User.UserId, account);
    EXPECT_EQ(Coins(), account == 9 ? 500 : 0) << "the goods must be moved only once";
    data.Inventory.MarkInventoriesAsSynced();
    PaidGoods::Confirm(data.SyncProperties.GetUnsyncedValue(KeyUnconfirmedGoods).Value);
  }
}

// The server doesn't know yet that the old account has made this purchase.
TEST_F(ProgressTest, MovesAPurchaseMadeWhileSwitchingAccounts) {
  server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{"ok 9 new", {}});
  server.Reply(SYNC_FULL_MSG, ServerProgress());
  BackendCaller::Send<LinkDeviceLoginCommand>("123456", [](bool) {});
  server.Next();
  GrantPurchase("1", "", {{InventoryItemType::Coins, 500}});
  server.Respond();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(data.User.UserId, 9);
  EXPECT_EQ(Coins(), 550);
  EXPECT_TRUE(data.Inventory.IsUserTypeExists(UserType::USER_TYPE_PAID));
}

// The server rejects the account to which the player has switched, so they return to the old one. Later, the
// server rejects the old account, too, and the player starts again without an account.
TEST_F(ProgressTest, ReturnsToTheOldAccountIfTheNewOneIsDenied) {
  data.Inbox.AddEntry("Ann", "1", 1, 0);
  data.Inbox.SaveToFile("9");
  data.Inbox.Reset();
  FbConnectAndLinkServices::SwitchUser(9, "expired", {}, {});
  std::optional<bool> stays;
  SyncFullCommand::FetchAccountProgress([&](bool isSame) { stays = isSame; });
  int requests = 0;
  const auto denyAll = [&](int64_t account) {
    for (requests = 0; data.User.UserId == account; WaitForRetry())
      for (; data.User.UserId == account && !server.NextCommands().empty(); ++requests)
        server.Respond({.resultCode = RESULT_NO_SUCH_USER});
  };
  data.Inventory.SetInitialValues();  // the game was restarted
  denyAll(9);
  EXPECT_EQ(requests, 2);
  EXPECT_EQ(data.User.UserId, 7);
  EXPECT_EQ(data.Inbox.GetCount(), 0) << "the life belongs to the denied account";
  EXPECT_FALSE(stays);
  denyAll(7);
  EXPECT_GT(requests, 10) << "an account with progress must not be removed early";
  EXPECT_EQ(stays, false);
  EXPECT_EQ(data.User.UserId, 0);
  EXPECT_FALSE(data.User.HasOldUser()) << "a denied account must not be offered to the player";
  EXPECT_EQ(Coins(), data.Inventory.DefaultUserCoins);
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), data.Inventory.DefaultUserLife);
}

TEST_F(ProgressTest, FetchesTheOldAccountIfTheNewOneIsDeniedOnTheMap) {
  FbConnectAndLinkServices::SwitchUser(9, "expired", {}, {});
  TessarySceneManager::CurrentScene = Scenes::Map;
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(1577836800000, {});
  CommandManager::SendGameStartCommands();
  for (int i = 0; i < 2; ++i) {
    ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
    server.Respond({.resultCode = RESULT_NO_SUCH_USER});
    WaitForRetry();
  }
  SetPingReply(5, "before");
  RespondUntil(SYNC_FULL_MSG);
  ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
  EXPECT_EQ(server.Next().user.value().userId, 7);
}

TEST_F(ProgressTest, KeepsTokensThatTheFacebookResponseOmits) {
  wire::FacebookConnectResponseMessage reply;
  reply.user = wire::UserMetaData{.userId = 7, .fbId = "9001"};
  server.Reply(FB_CONNECT_MSG, reply);
  BackendCaller::Send<ConnectToFacebookCommand>("facebook", ConnectToFacebookCommand::CompletionCallback());
  RespondUntil(FB_CONNECT_MSG);
  server.Respond();
  EXPECT_EQ(data.User.FacebookId, "9001");
  EXPECT_EQ(data.User.FacebookToken, "facebook");
  EXPECT_EQ(data.User.Token, "secret");
}

// The saved inbox of the account still contains the life that the player has just accepted. That inbox must
// not be loaded again when the player connects the account to Facebook.
TEST_F(ProgressTest, RestoresALifeFromAFriendOnce) {
  const auto play = [](int64_t id, const char* facebookId) {
    FbConnectAndLinkServices::SwitchUser(id, "token", facebookId, facebookId);
  };
  data.Inbox.AddEntry("Ann", "1", 1, 0);
  play(9, "9001");
  play(7, "");
  ASSERT_EQ(data.Inbox.GetCount(), 1);
  data.Inbox.RemoveEntry(*data.Inbox.GetAllEntries().at(0).Id);
  play(7, "9002");
  EXPECT_EQ(data.Inbox.GetCount(), 0);
}

TEST_F(ProgressTest, RestartsTheGameForADeletedPlayer) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  BackendCaller::Send<SyncLevelCommand>();
  server.Next();
  server.Respond({.resultCode = RESULT_DELETED_USER});
  Steps(30);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 0);
  EXPECT_EQ(data.User.UserId, 0);
  EXPECT_EQ(loop.SceneName(), "GamePlayScene") << "the game must start with the first level";
}

}  // namespace
}  // namespace game
