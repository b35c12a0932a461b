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
#include "play/goals_banner_dialog.h"
#include "shell/constants.h"
#include "shell/focus.h"
#include "shell/tessary_native_tools.h"
#include "social/social_session.h"
#include "store/purchased_goods.h"
#include "support/expect_failures.h"
#include "ui/force_update_message.h"
#include "ui/tessary_scene_manager.h"
#include "wire/chest_messages.h"

namespace game {
namespace {

using enum InventoryItemType;

constexpr int64_t ServerTime = 1577836800000;  // the beginning of 2020, in milliseconds
constexpr const char* AnyDevice = "skip";      // matches each device in the response to a ping

// The server's progress in a full synchronisation.
struct ServerProgress {
  int Coins = 0;
  int Level = 0;  // the highest level that the player has won; 0 for none
};

struct ProgressTest : BackendTest {
  int Coins() const { return data.Inventory.GetItemAmount(InventoryItemType::Coins); }
  // Makes the phone and the server agree on this number of coins. Call this before any other change.
  void AgreeOn(int coins) {
    data.Inventory.SetItemAmount(InventoryItemType::Coins, coins, true, true);
    RespondUntil(SYNC_INVENTORY_MSG);
    server.Respond({.syncId = 1});
  }
  // `syncId`: the server's change counter. `lastDevice`: device that made the last change.
  void SetPingReply(int syncId, const std::string& lastDevice) {
    server.Reply(PING_MSG, wire::PingResponseMessage{
                               .serverTime = ServerTime, .syncId = syncId, .lastDeviceId = lastDevice});
  }
  // Opens a level with a rocket as a booster, and waits until the banner with the goals is open. The rocket
  // is charged when the banner closes.
  void OpenLevelWithRocket() {
    *LevelBuilder::OpenedAttempt = {.LevelNo = 12, .SpecialItems = {ItemType::Rocket}};
    TessarySceneManager::Load(Scenes::GamePlay);
    ASSERT_TRUE(StepUntil([] { return GoalsBannerDialog::Instance(); }));
  }
  void SetServerProgress(const ServerProgress& progress) {
    wire::SyncFullResponseMessage reply{.inventory = wire::InventoryMetaData{.coins = progress.Coins}};
    if (progress.Level > 0) reply.levelProgress = {{.levelNo = progress.Level, .score = 1000, .stars = 1}};
    server.Reply(SYNC_FULL_MSG, reply);
  }
};

// --- Balances and daily bonus ---

TEST_F(ProgressTest, ResendsBalancesThatChangedDuringTheRequest) {
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 100);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true));
  server.Respond();
  EXPECT_TRUE(data.Inventory.AreThereUnsyncedItems());
  data.Inventory.AddItemAmount(Hammer, 1, true);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 70);
  server.Respond();
  EXPECT_FALSE(data.Inventory.AreThereUnsyncedItems());
}

// The server stores the player's level when the chest was last opened, which is the one after the last win.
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
  constexpr bool isSynced = false;
  data.SyncProperties.UpdateOrCreateValueByKey(KeyTavoChest, "10", isSynced);
  SetPingReply(0, AnyDevice);
  CommandManager::SendGameStartCommands();
  EXPECT_EQ(std::ranges::count(RespondToAll(), SYNC_CHEST_MSG), 1);
}

// --- Full synchronisation ---

TEST_F(ProgressTest, AdoptsTheServersProgressInASynchronisation) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 900, true, false);
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{
                   .levelProgress = {{.levelNo = 3}, {.levelNo = 9}, {.levelNo = 5}},
                   .inventory = wire::InventoryMetaData{.coins = 50, .hammer = 1, .life = 4},
                   .deltaInventory = wire::InventoryMetaData{.coins = 25, .hammer = -3, .life = 3}});
  std::optional<bool> clientChosen;
  BackendCaller::Send<SyncFullCommand>([&](bool, bool chosen) { clientChosen = chosen; });
  EXPECT_EQ(server.Body<wire::SyncFullMessage>().levelProgress.at(0).levelNo, 12);
  server.Respond();
  EXPECT_EQ(clientChosen, false);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 9);
  EXPECT_FALSE(data.Levels.GetLevelEntity(3).Id) << "only the highest level must be stored";
  EXPECT_EQ(Coins(), 50 + 25);
  EXPECT_EQ(data.Inventory.GetItemAmount(Hammer), 0);
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), data.Inventory.DefaultUserLife);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, 50 + 25)
      << "the server must receive the sum";
}

TEST_F(ProgressTest, KeepsChangesMadeDuringASynchronisation) {
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, false);
  SetServerProgress({.Coins = 50, .Level = 9});
  BackendCaller::Send<SyncFullCommand>();
  server.Next();
  data.Inventory.AddItemAmount(InventoryItemType::Coins, 500, false);
  data.Levels.SaveOrUpdateLevel(10, 700, 2);
  server.Respond();
  EXPECT_EQ(Coins(), 50 + 500);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 10);
  EXPECT_TRUE(data.Levels.AreThereUnSyncedLevelsCount());
}

// The store doesn't deliver a finished purchase again, so the game must not lose the goods.
TEST_F(ProgressTest, KeepsPurchasesWhateverBalancesTheServerSends) {
  const struct {
    const char* Name;
    bool IsMissing = false;  // the account's progress hasn't arrived yet
    int ClientChosen = 0;    // 1: the server has adopted this device's balances, including the purchase
    int ServerCoins, Coins;  // before and after the synchronisation
  } cases[] = {
      {.Name = "another device has changed the account", .ServerCoins = 50, .Coins = 50 + 500},
      {.Name = "this device's progress is kept", .ClientChosen = 1, .ServerCoins = 600, .Coins = 100 + 500},
      {.Name = "this device has switched to the account",
       .IsMissing = true,
       .ServerCoins = 50,
       .Coins = 50 + 100 + 500}};
  for (const auto& test : cases) {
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
    RespondToAll();
    EXPECT_FALSE(data.Inventory.AreThereUnsyncedItems()) << "the server must receive the sum";

    SetServerProgress({.Coins = 70});
    BackendCaller::Send<SyncFullCommand>();
    RespondToAll();
    EXPECT_EQ(Coins(), 70) << "confirmed goods must not be given again";
  }
}

// Both phones have made progress since this phone was last online.
TEST_F(ProgressTest, MergesTheProgressOfTwoPhones) {
  constexpr int ownLevel = 31;
  AgreeOn(100);
  GrantPurchase("1", "", {{InventoryItemType::Coins, 500}, {Hammer, 1}});
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 90, false));
  data.Levels.SaveOrUpdateLevel(ownLevel, 1000, 3);
  data.Chests.UpdateLevelTavoChestId();
  RespondToAll(NoNetwork);

  const int levelOfNewerGame = HighestPlayableLevel() + 20;
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .levelProgress = {{levelOfNewerGame, 1, 1}},
                                  .inventory = wire::InventoryMetaData{.coins = 1100, .rocket = 2, .life = 5},
                                  .chests = wire::ChestMetaData{.tavoChest = 20}});
  // The phone synchronises twice, because the first response is lost. The second time, the server reports
  // this phone as the latest device.
  for (const bool isLost : {true, false}) {
    if (isLost)
      SetPingReply(4, "tablet");
    else
      SetPingReply(5, data.User.DeviceId);
    SyncFullCommand::Synchronise({});
    RespondUntil(SYNC_FULL_MSG);
    EXPECT_TRUE(server.Body<wire::SyncFullMessage>().levelProgress.empty())
        << "if it sent levels, this phone's balances would be chosen";
    isLost ? server.Respond(Timeout) : server.Respond({.syncId = 6});
  }
  EXPECT_EQ(Coins(), 1100 + 500 - 90);
  EXPECT_EQ(data.Inventory.GetItemAmount(Hammer), 1);
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 2);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), levelOfNewerGame);
  EXPECT_EQ(data.Levels.GetUnSyncedLevels().at(0).LevelNo, ownLevel) << "the level has to be sent afterwards";
  EXPECT_EQ(data.Chests.GetCurrentTavoChestLevel(), ownLevel + 1)
      << "the chest was last opened on this phone";
}

// The player has used an older version of the game. That version has updated the change counter, but not the
// records that were added in later versions.
TEST_F(ProgressTest, HandlesChangesByAnOlderVersionOnThisPhone) {
  const std::string thisPhone = data.User.DeviceId;
  const struct {
    const char* Name;
    bool HasNewRecords;  // from before the downgrade
    std::string LastDevice;
    int Coins;  // on the server
  } cases[] = {{"updated; no other device was used", false, thisPhone, 600},
               {"downgraded and updated; no other device was used", true, thisPhone, 600},
               {"downgraded and updated; a tablet was used", true, "tablet", 700}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Name);
    data.FastProperties.SetSyncId(1);
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
    RespondUntil(SYNC_INVENTORY_MSG);
    server.Respond({.syncId = 2});
    // The older version has reported a balance of 600 coins to the server.
    data.SimpleProperties.UpdateOrCreateValueByKey(KeySyncId, "5");
    if (!test.HasNewRecords) data.SimpleProperties.DeleteByKey(KeyConfirmedSyncId);
    data.Database.CacheInvalidated();
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 600, false, false);
    data.Upgrade.CheckVersionUpgrade();

    SetPingReply(6, test.LastDevice);
    wire::SyncFullResponseMessage reply{.inventory = wire::InventoryMetaData{.coins = test.Coins}};
    reply.clientChosen = test.LastDevice == thisPhone;
    server.Reply(SYNC_FULL_MSG, reply);
    SyncFullCommand::Synchronise({});
    RespondUntil(SYNC_FULL_MSG);
    server.Respond({.syncId = 7});
    EXPECT_EQ(Coins(), test.Coins);
    EXPECT_EQ(data.User.DeviceId, thisPhone);
    RespondToAll();
  }
}

TEST_F(ProgressTest, ReturnsBalancesOfANewerVersionUnchanged) {
  const std::string newBalance = "\x98\x06\x05";  // field 99: 5
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .inventory = wire::InventoryMetaData{.UnknownFields = newBalance}});
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  data.Inventory.AddItemAmount(Hammer, 1, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory->UnknownFields, newBalance);
}

TEST_F(ProgressTest, SubtractsSpentCoinsOnceAfterALostResponse) {
  AgreeOn(1000);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 900, true));
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond(Timeout);  // processed by the server
  data.Inventory.AddItemAmount(InventoryItemType::Coins, 7, false);

  SetPingReply(4, "tablet");
  SetServerProgress({.Coins = 1000 - 900});
  SyncFullCommand::Synchronise({});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 5});
  EXPECT_EQ(Coins(), 1000 - 900 + 7);
}

// The network delivers the request twice, and the phone receives the response to the second copy.
TEST_F(ProgressTest, CountsARequestOnceIfItArrivesTwice) {
  AgreeOn(2200);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 200, false));
  data.Inventory.AddItemAmount(Hammer, 3, true);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .inventory = server.Body<wire::SyncInventoryMessage>().inventory});
  wire::Response refusal{.resultCode = RESULT_OUT_OF_SYNC, .syncId = 2, .lastDeviceId = data.User.DeviceId};
  SetPingReply(2, data.User.DeviceId);
  server.Respond(refusal);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true));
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
  server.Respond(Timeout);

  refusal.syncId = 3, refusal.lastDeviceId = data.User.DeviceId;
  SetPingReply(3, data.User.DeviceId);
  std::optional<bool> wasClientChosen;
  SyncFullCommand::Synchronise([&](bool, bool clientChosen) { wasClientChosen = clientChosen; });
  refuseUntilFull();
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 2200 - 200 - 30);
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
  server.Respond(Timeout);
  SyncFullCommand::Synchronise([](bool, bool) {});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 100 + 30);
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
        server.Respond(Timeout);
      SyncFullCommand::Synchronise([](bool, bool) {});
      RespondUntil(SYNC_FULL_MSG);
      server.Respond({.syncId = number + 1});
      EXPECT_EQ(Coins(), before + (isRefused ? 30 + 30 : 30));
      RespondToAll(wire::Response{.syncId = number + 2});
    }
}

TEST_F(ProgressTest, KeepsAPurchaseAfterALostResponseIfATabletIsUsed) {
  AgreeOn(1000);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 900, true));
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond(Timeout);  // processed by the server
  {
    const HeldCoins coins = GrantPurchase("1", "", {{InventoryItemType::Coins, 1000}});
  }
  data.Inventory.ForceSyncServerNow();
  SetPingReply(2, data.User.DeviceId);
  RespondUntil(SYNC_INVENTORY_MSG);
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 2, .lastDeviceId = data.User.DeviceId});
  RespondUntil(SYNC_INVENTORY_MSG);
  EXPECT_EQ(server.Next().syncId, 2);
  server.Respond(Timeout);  // never arrives
  SetPingReply(3, "tablet");
  SetServerProgress({.Coins = 1000 - 900});
  SyncFullCommand::Synchronise([](bool, bool) {});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 4});
  EXPECT_EQ(Coins(), 1000 - 900 + 1000);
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
    server.Respond(Timeout);  // processed by the server
    SetPingReply(number, data.User.DeviceId);
    if (isRepeated) {
      data.Inventory.ForceSyncServerNow();
      RespondUntil(SYNC_INVENTORY_MSG);
      server.Respond(
          {.resultCode = RESULT_OUT_OF_SYNC, .syncId = number, .lastDeviceId = data.User.DeviceId});
      RespondUntil(SYNC_INVENTORY_MSG);
      server.Respond(Timeout);  // never arrives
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
    RespondToAll(wire::Response{.syncId = number + 3});
  }
}

TEST_F(ProgressTest, SubtractsSpentCoinsEvenIfACopyOfThisPhoneWasUsed) {
  const std::string device = data.User.DeviceId;
  AgreeOn(100);
  EXPECT_TRUE(data.Inventory.SpendItemIfPossible(InventoryItemType::Coins, 30, true));
  RespondUntil(SYNC_INVENTORY_MSG);
  SetPingReply(4, device);
  SetServerProgress({.Coins = 300});
  server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 4, .lastDeviceId = device});
  RespondUntil(SYNC_FULL_MSG);
  server.Respond({.syncId = 5});
  EXPECT_EQ(Coins(), 300 - 30);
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
  SetServerProgress({.Coins = 600});
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(Coins(), 600 + 30) << "the server knows only the first purchase";
}

TEST_F(ProgressTest, GrantsNoStartingCoinsWhileTheAccountsBalancesAreMissing) {
  data.Inventory.Reset();
  data.User.MarkProgressMissing();
  data.Inventory.SetInitialValues();
  SetServerProgress({.Coins = 50});
  BackendCaller::Send<SyncFullCommand>();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(Coins(), 50);
}

// If this device sent its levels, the server might replace the account's balances with those of this device.
TEST_F(ProgressTest, SendsNoLevelsWhileTheAccountsBalancesAreMissing) {
  data.User.MarkProgressMissing();
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  SetServerProgress({.Level = 9});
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
    SetPingReply(number, data.User.DeviceId);
    ASSERT_EQ(server.NextCommands(), Types{PING_MSG});
    server.Respond();
    ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG}) << "no other request may come in between";
    EXPECT_EQ(server.Next().syncId, number);
    server.Respond(Timeout);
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
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.levelProgress = {{.levelNo = 9}},
                                             .deltaInventory = wire::InventoryMetaData{.coins = 25}});
  std::optional<bool> success;
  BackendCaller::Send<SyncFullCommand>([&](bool ok, bool) { success = ok; });
  server.Next();
  server.Respond();
  EXPECT_EQ(success, false);
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 12);
}

TEST_F(ProgressTest, ReloadsTheMapForNewProgressAndRefundsTheInterruptedLevel) {
  constexpr const char* crowns = "5:3";  // three crowns in the event with the id 5
  data.Inventory.SetInitialValues();
  data.Levels.SaveOrUpdateLevel(11, 100, 3);
  OpenLevelWithRocket();
  ASSERT_TRUE(LevelBuilder::ActiveLevel()->Attempt.HasTakenLife);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyCrownRushBackup, crowns);
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{
                                  .levelProgress = {{.levelNo = 9}},
                                  .inventory = wire::InventoryMetaData{
                                      .rocket = 1, .life = 3, .lifeTime = data.Lives.GetSyncTime()}});
  BackendCaller::Send<SyncFullCommand>(GameReloader::ReloadMapIfNeeded);
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 3);
  ASSERT_TRUE(StepUntil([&] { return data.Inventory.GetItemAmount(Life) == 3 + 1; }));
  Level& level = *LevelBuilder::ActiveLevel();
  for (const Goal& goal : level.Goals)
    while (goal.Count > 0) level.DecreaseGoal(goal.Type);
  EXPECT_TRUE(StepUntil([&] { return loop.SceneName() == "NewMapScene"; }));
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), 3 + 1) << "a win behind the loading screen must not count";
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 1) << "the chosen booster must not be charged";
  EXPECT_EQ(data.SimpleProperties.FindValueByKey(std::string(KeyCrownRush) + std::to_string(Account)),
            crowns);
}

TEST_F(ProgressTest, ChargesNoBoostersToAnAccountThatHasJustSignedIn) {
  data.Inventory.SetItemAmount(Rocket, 1, false, false);
  OpenLevelWithRocket();
  data.User.UserId = Account + 1;
  GameReloader::ReloadMap();
  EXPECT_TRUE(StepUntil([&] { return loop.SceneName() == "NewMapScene"; }));
  EXPECT_EQ(data.Inventory.GetItemAmount(Rocket), 1);
}

// --- Ping ---

TEST_F(ProgressTest, SynchronisesIfAPingShowsADifference) {
  constexpr int ownCounter = 4;
  struct Case {
    const char* Name;
    int SyncId;
    std::string Device;
    bool IsFull;
  } cases[] = {
      {"no difference", ownCounter, data.User.DeviceId, false},
      {"a response was lost", ownCounter + 1, AnyDevice, false},
      {"a copy of this phone, or a server that counts pings", ownCounter + 1, data.User.DeviceId, true},
      {"this phone is two behind", ownCounter + 2, AnyDevice, true},
      {"this phone is one ahead", ownCounter - 1, AnyDevice, true},
      {"another device was used", ownCounter, "tablet", true}};
  for (const Case& test : cases) {
    TessarySceneManager::CurrentScene = Scenes::Map;
    data.FastProperties.SetSyncId(ownCounter);
    clock.Advance(100);  // the game pauses between two synchronisations
    SetPingReply(test.SyncId, test.Device);
    BackendCaller::Send<PingCommand>();
    ASSERT_EQ(server.NextCommands(), Types{PING_MSG}) << test.Name;
    server.Respond({.syncId = test.SyncId});
    // A synchronisation begins with another ping. Without one, the game sends what it sends at each start.
    EXPECT_EQ(server.NextCommands().at(0), test.IsFull ? PING_MSG : GET_INFO_MSG) << test.Name;
    RespondToAll(NoNetwork);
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
    server.Reply(PING_MSG, wire::PingResponseMessage{.serverTime = ServerTime, .command = flag});
    BackendCaller::Send<PingCommand>();
    server.Respond();
    EXPECT_EQ(device.Backup.empty(), flag == Flags::ClearCloudBackup);
    EXPECT_EQ(SupportHelper::IsHelpDeskEnabledByBackend, flag == Flags::ShowHelpDesk);
    EXPECT_EQ(SocialSession::SingleConnectionEndpoint, flag == Flags::UseSingleConnection);
    EXPECT_EQ(engine::Preferences::Current().GetInt(PreferenceKeys::NOTIFICATIONS_FLAG),
              flag == Flags::AllowNotifications);
    RespondToAll(NoNetwork);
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
  constexpr int ownCounter = 9, ownLevel = 15;
  constexpr int ownCoins = 6000 + 70;  // the server has never known the last 70 coins
  const std::string thisPhone = data.User.DeviceId;
  struct RestoredServer {
    int SyncId = ownCounter - 4;
    std::string LastDevice;
    int Level = 10, Coins = 1000, ClientChosen = 0;
  };
  const struct {
    const char* Name;
    RestoredServer Server;
    int Coins = ownCoins;  // after the synchronisation
  } cases[] = {
      {"nobody has played since", {.LastDevice = thisPhone}},
      {"this phone had spent coins", {.LastDevice = thisPhone, .Coins = 9000}, 9000},
      {"the server's coins are invalid", {.LastDevice = thisPhone, .Coins = std::numeric_limits<int>::min()}},
      {"a tablet has made more changes than this phone",
       {.SyncId = ownCounter + 3, .LastDevice = "tablet", .Level = 11, .Coins = 1300}},
      {"only the levels are older",
       {.SyncId = ownCounter, .LastDevice = thisPhone, .Coins = ownCoins, .ClientChosen = 1}}};
  for (const auto& [name, restored, expected] : cases) {
    SCOPED_TRACE(name);
    data.FastProperties.SetSyncId(ownCounter);
    data.Levels.SaveOrUpdateLevel(ownLevel, 1000, 3);
    data.Levels.MarkLevelsSynced(data.Levels.GetUnSyncedLevels());
    data.Inventory.SetItemAmount(InventoryItemType::Coins, 6000, false, false);
    data.Inventory.SetItemAmount(Life, 5, false, false);
    data.Inventory.MarkInventoriesAsSynced();
    StoreConfirmedBalances(LocalBalances());
    data.Inventory.AddItemAmount(InventoryItemType::Coins, 70, false);

    SetPingReply(restored.SyncId, restored.LastDevice);
    wire::SyncFullResponseMessage reply{
        .levelProgress = {{.levelNo = restored.Level}},
        .inventory = wire::InventoryMetaData{.coins = restored.Coins, .life = 5}};
    reply.clientChosen = restored.ClientChosen;
    server.Reply(SYNC_FULL_MSG, reply);
    std::optional<bool> wasClientChosen;
    SyncFullCommand::Synchronise([&](bool, bool clientChosen) { wasClientChosen = clientChosen; });
    RespondUntil(SYNC_FULL_MSG);
    server.Respond({.syncId = restored.SyncId + 1});
    EXPECT_EQ(Coins(), expected);
    EXPECT_EQ(wasClientChosen, expected == ownCoins) << "only new progress may reload the map";
    EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), ownLevel);
    EXPECT_EQ(data.Levels.GetUnSyncedLevels().at(0).LevelNo, ownLevel);
    EXPECT_EQ(data.FastProperties.SyncId(), restored.SyncId + 1);
    if (expected != restored.Coins) {
      RespondUntil(SYNC_INVENTORY_MSG);
      EXPECT_EQ(server.Body<wire::SyncInventoryMessage>().inventory.value().coins, expected);
    }
    RespondToAll();
  }
}

// The server keeps reporting a difference, because it reads its change counter from a replica that lags
// behind, or omits the counter. That must not cause an endless loop.
TEST_F(ProgressTest, DoesntFloodAServerThatNeverAgrees) {
  TessarySceneManager::CurrentScene = Scenes::Map;
  SetPingReply(3, data.User.DeviceId);
  data.FastProperties.SetSyncId(4);
  data.Inventory.SetItemAmount(InventoryItemType::Coins, 100, true, true);
  const auto respond = [&] {
    if (server.NextCommands() == Types{SYNC_FULL_MSG}) {
      wire::SyncFullResponseMessage reply{.inventory = server.Body<wire::SyncFullMessage>().inventory};
      reply.clientChosen = 1;
      server.Reply(SYNC_FULL_MSG, reply);
      server.Respond({.syncId = 4});
    } else if (server.NextCommands().back() == PING_MSG) {
      server.Respond({.syncId = 4});
    } else {
      server.Respond({.resultCode = RESULT_OUT_OF_SYNC, .syncId = 3, .lastDeviceId = data.User.DeviceId});
    }
  };
  constexpr int seconds = 120, maxRequests = 100;
  int requests = 0;
  for (int second = 0; second < seconds && requests < maxRequests; ++second) {
    clock.Advance(1);
    Steps(60);
    for (; requests < maxRequests && !server.NextCommands().empty(); ++requests) respond();
  }
  EXPECT_LT(requests, maxRequests);
}

// If the server counts every request as a change, the game assumes that another device keeps changing the
// account. The resulting synchronisations must not end the level.
TEST_F(ProgressTest, InterruptsNoLevelIfTheServerCountsEveryRequest) {
  TessarySceneManager::CurrentScene = Scenes::GamePlay;
  data.Inventory.SetInitialValues();
  server.Reply(SYNC_FULL_MSG, wire::SyncFullResponseMessage{.inventory = LocalBalances()});
  int requests = 0;
  for (int pings = 0; pings < 3; ++pings, WaitForRetry()) {
    BackendCaller::Send<PingCommand>();
    while (!server.NextCommands().empty()) {
      ASSERT_LT(++requests, 100) << "the game must not send requests endlessly";
      SetPingReply(requests, data.User.DeviceId);
      server.Respond({.syncId = requests, .lastDeviceId = data.User.DeviceId});
    }
  }
  Steps(10 * 60);  // enough time to load the map
  EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::GamePlay);
}

TEST_F(ProgressTest, IgnoresResponsesFromBeforeAPause) {
  server.Reply(PING_MSG, wire::PingResponseMessage{.serverTime = ServerTime, .syncId = 9});
  BackendCaller::Send<PingCommand>();
  server.Next();
  ++*FocusCounter;  // the player has left the game and returned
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
    for (int frame = 0; frame < 100; ++frame) {  // the game waits for half a second before each retry
      loop.Step();
      if (server.Requests().empty()) continue;
      pings += server.Requests().front().Request.Method == engine::HttpRequest::Kind::Post;
      responds ? server.Respond() : server.Respond(NoNetwork);
    }
    EXPECT_EQ(pings, 3) << responds;
  }
}

// --- Updates and consent ---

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
  const int thisVersion = std::stoi(std::string(Constants::ClientVersion));
  EXPECT_FALSE(isUpdateRequired(thisVersion));
  EXPECT_TRUE(isUpdateRequired(thisVersion + 1));
  EXPECT_FALSE(isUpdateRequired(0));
}

TEST_F(ProgressTest, SendsAConsentUntilTheServerHasConfirmedIt) {
  run.Consent.OnAcceptConsentPopup();
  RespondUntil(CONSENT_ADD_MSG);
  EXPECT_EQ(server.Body<wire::ConsentAddMessage>().userId, Account);
  server.Respond(Timeout);
  RespondUntil(CONSENT_ADD_MSG);
  server.Reply(CONSENT_ADD_MSG, wire::ConsentAddResponseMessage{Account, {}});
  server.Respond();
  run.Consent.SendConsentData();
  EXPECT_TRUE(server.NextCommands().empty());
}

// --- Switching accounts ---

constexpr int64_t OtherAccount = 9;
// The server's reply to a valid ticket: the account and its token.
constexpr const char* OtherAccountReply = "ok 9 new";

TEST_F(ProgressTest, SwitchesToTheAccountOfATicket) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  struct Case {
    const char* Result;
    bool Links;
  };
  for (const Case& test : {Case{"no such ticket", false},
                           {"ok 9", false},
                           {"ok nine token", false},
                           {OtherAccountReply, true}}) {
    std::optional<bool> linked;
    server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{test.Result, {}});
    SetServerProgress({.Level = 9});
    BackendCaller::Send<LinkDeviceLoginCommand>("123456", [&](bool ok) { linked = ok; });
    EXPECT_EQ(server.Body<wire::LinkDeviceLoginMessage>().linkTicket, "123456");
    server.Respond();
    EXPECT_EQ(data.User.UserId, test.Links ? OtherAccount : Account) << test.Result;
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
  constexpr int64_t previousAccount = 9, thirdAccount = 10;
  for (const int64_t account : {previousAccount, thirdAccount}) {
    server.Reply(FB_CONNECT_MSG,
                 wire::FacebookConnectResponseMessage{
                     .user = wire::UserMetaData{.userId = account, .token = "new", .fbId = "9001"}});
    BackendCaller::Send<ConnectToFacebookCommand>("secret", ConnectToFacebookCommand::CompletionCallback());
    RespondUntil(FB_CONNECT_MSG);
    server.Respond();
    ASSERT_EQ(data.User.UserId, account);
    EXPECT_EQ(Coins(), account == previousAccount ? 500 : 0) << "the goods must be moved only once";
    EXPECT_EQ(data.User.IsPaidUser, account == previousAccount);
    data.Inventory.MarkInventoriesAsSynced();
    PaidGoods::Confirm(PaidGoods::Unconfirmed());
  }
}

// The server doesn't know yet that the old account has made this purchase.
TEST_F(ProgressTest, MovesAPurchaseMadeWhileSwitchingAccounts) {
  server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{OtherAccountReply, {}});
  SetServerProgress({.Coins = 50});
  BackendCaller::Send<LinkDeviceLoginCommand>("123456", [](bool) {});
  server.Next();
  GrantPurchase("1", "", {{InventoryItemType::Coins, 500}});
  server.Respond();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  EXPECT_EQ(data.User.UserId, OtherAccount);
  EXPECT_EQ(Coins(), 50 + 500);
  EXPECT_TRUE(data.Inventory.IsUserTypeExists(UserType::USER_TYPE_PAID));
}

// The server rejects the account to which the player has switched, so they return to the old one. Later, the
// server rejects the old account, too, and the player starts again without an account.
TEST_F(ProgressTest, ReturnsToTheOldAccountIfTheNewOneIsDenied) {
  FbConnectAndLinkServices::SwitchUser(OtherAccount, "expired", {}, {});
  data.Inbox.AddEntry("Ann", "1", 1, 0);
  std::optional<bool> stays;
  SyncFullCommand::FetchAccountProgress([&](bool isSame) { stays = isSame; });
  // Rejects the current account until the game leaves it. Returns the number of requests.
  const auto rejectAccount = [&] {
    const int64_t account = data.User.UserId;
    int requests = 0;
    for (int tries = 0; tries < 100 && data.User.UserId == account; ++tries) {
      if (server.NextCommands().empty()) {
        WaitForRetry();
      } else {
        server.Respond({.resultCode = RESULT_NO_SUCH_USER});
        ++requests;
      }
    }
    return requests;
  };
  data.Inventory.SetInitialValues();  // the game was restarted
  EXPECT_EQ(rejectAccount(), 2) << "the game must try again only once";
  EXPECT_EQ(data.User.UserId, Account);
  EXPECT_EQ(data.Inbox.GetCount(), 0) << "the life belongs to the rejected account";
  data.Inbox.LoadFromFile(std::to_string(OtherAccount));
  EXPECT_EQ(data.Inbox.GetCount(), 1) << "the player may return to that account";
  EXPECT_EQ(stays, std::nullopt) << "the old account's progress must be fetched first";
  EXPECT_GT(rejectAccount(), 10) << "an account with progress must not be removed early";
  EXPECT_EQ(stays, false);
  EXPECT_EQ(data.User.UserId, 0);
  EXPECT_FALSE(data.User.HasOldUser()) << "a denied account must not be offered to the player";
  EXPECT_EQ(Coins(), data.Inventory.DefaultUserCoins);
  EXPECT_EQ(data.Inventory.GetItemAmount(Life), data.Inventory.DefaultUserLife);
}

TEST_F(ProgressTest, LeavesADeniedAccountOnlyWhenItsLivesCanBeSaved) {
  support::ExpectFailures(1);
  FbConnectAndLinkServices::SwitchUser(OtherAccount, "expired", {}, {});
  data.Inbox.AddEntry("Ann", "1", 1, InboxDAO::ASK_LIVES_TYPE);
  for (const bool isDiskFull : {true, false}) {
    files.IsFull = isDiskFull;
    BackendCaller::Send<SyncFullCommand>();
    for (int i = 0; i < 2; ++i) {
      ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
      server.Respond({.resultCode = RESULT_NO_SUCH_USER});
      WaitForRetry();
    }
    EXPECT_EQ(data.User.UserId, isDiskFull ? OtherAccount : Account);
    EXPECT_EQ(data.Inbox.GetCount(), isDiskFull ? 1 : 0);
  }
}

TEST_F(ProgressTest, FetchesTheOldAccountIfTheNewOneIsDeniedOnTheMap) {
  FbConnectAndLinkServices::SwitchUser(OtherAccount, "expired", {}, {});
  TessarySceneManager::CurrentScene = Scenes::Map;
  TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(ServerTime, {});
  CommandManager::SendGameStartCommands();
  for (int i = 0; i < 2; ++i) {
    ASSERT_EQ(server.NextCommands(), Types{SYNC_FULL_MSG});
    server.Respond({.resultCode = RESULT_NO_SUCH_USER});
    WaitForRetry();
  }
  SetPingReply(5, "before");
  RespondUntil(SYNC_FULL_MSG);
  EXPECT_EQ(server.Next().user.value().userId, Account);
}

TEST_F(ProgressTest, KeepsTokensThatTheFacebookResponseOmits) {
  wire::FacebookConnectResponseMessage reply;
  reply.user = wire::UserMetaData{.userId = Account, .fbId = "9001"};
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
  const auto switchTo = [](int64_t account, const char* facebookId) {
    FbConnectAndLinkServices::SwitchUser(account, "token", facebookId, facebookId);
  };
  data.Inbox.AddEntry("Ann", "1", 1, InboxDAO::ASK_LIVES_TYPE);
  switchTo(OtherAccount, "9001");
  switchTo(Account, "");
  ASSERT_EQ(data.Inbox.GetCount(), 1);
  data.Inbox.RemoveEntry(*data.Inbox.GetAllEntries().at(0).Id);
  switchTo(Account, "9002");
  EXPECT_EQ(data.Inbox.GetCount(), 0);
}

TEST_F(ProgressTest, RestartsTheGameForADeletedPlayer) {
  data.Levels.SaveOrUpdateLevel(12, 100, 3);
  BackendCaller::Send<SyncLevelCommand>();
  server.Next();
  server.Respond({.resultCode = RESULT_DELETED_USER});
  EXPECT_TRUE(StepUntil([&] { return loop.SceneName() == "GamePlayScene"; }))
      << "the game must start with the first level";
  EXPECT_EQ(data.Levels.GetHighestLevelUserWon(), 0);
  EXPECT_EQ(data.User.UserId, 0);
}

}  // namespace
}  // namespace game
