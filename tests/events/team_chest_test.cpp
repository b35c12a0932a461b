// The team chest, which a team fills with stars.
#include "events/team_chest_event_manager.h"

#include <gtest/gtest.h>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "board/level_outcome.h"
#include "data/inventory_item_type.h"
#include "data/transaction.h"
#include "engine/clock.h"
#include "events/team_chest_commands.h"
#include "support/event_fixture.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "wire/event_messages.h"

namespace game {
namespace {

using Chest = TeamChestEventManager;
using enum wire::MessageTypes;
constexpr int64_t Hour = 3600, Day = 24 * Hour;
constexpr int64_t User = 7, Team = 101, OtherTeam = 102;
constexpr int Target = 100;  // number of stars that fill the chest
constexpr const char* Icon = "Pages/Map/Top/TeamChest";

struct StoppedClock {
  engine::FakeClock clock;
};

struct TeamChestTest : testing::Test, StoppedClock, MapFixture {
  using MapFixture::Run;
  ::support::FakeGameServer server;
  PlayerData& data = *Run.Data;

  TeamChestTest() : MapFixture({.LevelsWon = 30}) {
    data.User.UserId = User;
    data.User.WriteToDb();
    data.User.UpdateUserTeam(Team, "Bears", 2);
    data.FastProperties.SetIsInSocialTeam(true);
    StepUntilSettled();
  }
  Chest* Event() const { return GeneralEventManager::TeamChest(); }
  static void Announce(int64_t id, int64_t duration) {
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {support::EventFixture::Event(id, GeneralEventManager::TEAM_CHEST, duration)});
  }
  // Returns the server's response about the chest of event 12, which contains this number of stars. 10 of
  // them were won by the player. `user`: whether the player has opened the chest.
  static wire::TcStatusResponseMessage Status(Chest::ChestStatus status, int stars,
                                              Chest::UserStatus user = Chest::UserNotClaimed) {
    wire::TcStatusResponseMessage reply{status, 12, stars, Target};
    reply.teamInfo.emplace();
    reply.teamInfo->id = Team;
    reply.teamInfo->manager = 8;
    reply.teamInfo->name = "Bears";
    reply.teamInfo->badge = "ui/badge_3";
    for (const auto& [id, nick] : {std::pair<int64_t, const char*>{User, "Zoe"}, {8, "Max"}}) {
      wire::TeamMemberInfo member;
      member.Id = id;
      member.nick = nick;
      reply.teamMembers.push_back(member);
    }
    reply.chestMembers = {{User, 10, user, {}}, {8, stars - 10, Chest::UserNotClaimed, {}}};
    return reply;
  }
  std::string StoredState() const {
    return data.SimpleProperties.FindValueByKey("TeamChestDisplayStatus7").value_or("");
  }
  // Returns the text that is stored for event 12 if the chest disappears from the map in `seconds`.
  std::string StateOf(Chest::DisplayState state, int64_t seconds) const {
    return engine::Format("12:{0}:{1}", int(state), clock.UtcSeconds() + seconds);
  }
  void OpenInfoDialog() const {
    Tap(Icon);
    WaitForDialog("TeamChestInfoDialog");
  }
  void CloseInfoDialog() const {
    Press("Close");
    WaitForDialog("");
  }
  // Presses a button of the chest's dialog as soon as it has popped up.
  void PressWhenVisible(const char* button) const {
    ASSERT_TRUE(StepUntil([&] { return Part(button).Active() && Part(button).Scale().x > 0.9f; })) << button;
    Press(button);
  }
  // Responds to all requests until one with this command arrives. Returns false if none does.
  bool WaitForRequest(wire::MessageTypes command) {
    return StepUntil([&] {
      const auto commands = server.NextCommands();
      if (std::ranges::count(commands, command)) return true;
      if (!commands.empty()) server.Respond();
      return false;
    });
  }
};

TEST_F(TeamChestTest, StarsFillTheChest) {
  Announce(12, 10 * Hour);
  ASSERT_TRUE(Event());
  EXPECT_EQ(StoredState(), StateOf(Chest::DisplayStatusOpen, 10 * Hour + 3 * Day));
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusOpen, 31));
  LevelOutcome outcome({.LevelNo = 31, .UserId = User});
  outcome.Stars = 3;
  FinishWin(outcome);
  EXPECT_EQ(Event()->ChestEntity()->CurrentStarCount, 34);
  EXPECT_EQ(Event()->ChestMembers().at(1).CurrentStarCount, 13) << "the player's stars";
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusSucceed);

  // The player has already opened a chest in another team. This team's chest is still being filled. Once it
  // is full, the event is over for the player.
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusClaimed, 80));
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusOpen);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusClaimed, Target));
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusFinished);
}

TEST_F(TeamChestTest, AFullChestCanBeOpenedFromItsIcon) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->InfoPopupDisplayedAutomatically();
  Step(10);
  const int coins = data.Inventory.GetItemAmount(InventoryItemType::Coins);
  OpenInfoDialog();
  EXPECT_EQ(Text("Team/Name"), "Bears");
  Press("Unlocked/Claim");
  WaitForDialog("TeamChestDialog");
  PressWhenVisible("Open");
  PressWhenVisible("Claim");
  WaitForDialog("");
  EXPECT_GE(data.Inventory.GetItemAmount(InventoryItemType::Coins), coins + 200)
      << "each chest contains at least 200 coins";
  EXPECT_TRUE(StepUntil([this] { return data.Inventory.DelayedCoins == 0; })) << "the coins must land";
  EXPECT_EQ(StoredState(), StateOf(Chest::DisplayStatusFinished, Day));
  EXPECT_EQ(Chest::ClaimedTeamId(), Team);
}

TEST_F(TeamChestTest, AnOpenedChestStaysOpenWhenTheResponseToAnEarlierRequestArrives) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->ClaimRewards({});
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusFinished);
}

TEST_F(TeamChestTest, AnOpenedChestIsReportedUntilTheServerHasConfirmedIt) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->ClaimRewards({});
  ASSERT_TRUE(WaitForRequest(TC_CLAIM_MSG));
  server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
  EXPECT_EQ(Chest::ClaimedTeamId(), Team) << "the claim must be sent again";
  BackendCaller::Send<TcClaimCommand>(Team, 12);
  ASSERT_TRUE(WaitForRequest(TC_CLAIM_MSG));
  server.Respond();
  EXPECT_EQ(Chest::ClaimedTeamId(), 0);
}

// The server has rejected the player's account during the event, so the player has a new one.
TEST_F(TeamChestTest, AChestOpenedWithANewAccountIsReported) {
  Announce(12, 10 * Hour);
  data.User.UserId = User + 1;
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->ClaimRewards({});
  EXPECT_TRUE(WaitForRequest(TC_CLAIM_MSG));
}

// The event ends as soon as the chest is open, because its icon only stays for a day after the event.
TEST_F(TeamChestTest, AChestOpenedDaysAfterTheEventIsReported) {
  Announce(12, Hour);
  clock.Advance(Hour + 2 * Day);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  {
    const Transaction isLost(data.Database);  // the disk is full
    Event()->ClaimRewards({});
  }
  ASSERT_TRUE(Event()) << "the player must be able to try again";
  Event()->ClaimRewards({});
  EXPECT_FALSE(Event());
  EXPECT_TRUE(WaitForRequest(TC_CLAIM_MSG));
}

TEST_F(TeamChestTest, OnlyMembersWithAPrizeCanOpenAFullChest) {
  Announce(12, 10 * Hour);
  Event()->InfoPopupDisplayedAutomatically();
  Step(10);
  for (const auto member : {Chest::UserNotClaimed, Chest::UserClaimed, Chest::UserDismissed}) {
    Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target, member));
    OpenInfoDialog();
    EXPECT_EQ(Part("Unlocked").Active(), member == Chest::UserNotClaimed);
    CloseInfoDialog();
  }
}

// The player has already opened the full chest on another phone. This phone only learns of that while they
// are looking at the chest, or opening it. By then, the next chest has started.
TEST_F(TeamChestTest, AChestOpenedOnAnotherPhoneDoesntCostTheNextOne) {
  for (const bool isOpening : {false, true}) {
    SCOPED_TRACE(isOpening);
    GeneralEventManager::Instance()->Reset();
    Announce(12, Hour);
    Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
    Event()->InfoPopupDisplayedAutomatically();
    clock.Advance(Hour);
    Announce(13, 5 * Day);
    while (!server.Next().messages.empty()) server.Respond();
    OpenInfoDialog();
    if (isOpening) {
      Press("Unlocked/Claim");
      WaitForDialog("TeamChestDialog");
    }
    server.Reply(TC_STATUS_MSG, Status(Chest::ChestStatusClaimed, Target, Chest::UserClaimed));
    BackendCaller::Send<TcGetStatusCommand>(Team, 12);
    server.Respond();
    ASSERT_EQ(Event()->EventId(), 13);
    if (isOpening) {
      PressWhenVisible("Open");
      PressWhenVisible("Claim");
    } else {
      Press("Unlocked/Claim");
    }
    WaitForDialog("");
    EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusOpen);
  }
}

// The state can be unknown on a new phone, or if the first response was lost.
TEST_F(TeamChestTest, ATapRequestsTheStateIfItIsUnknown) {
  Announce(12, 10 * Hour);
  Step(10);
  server.Reply(TC_STATUS_MSG, Status(Chest::ChestStatusOpen, 10));
  Tap(Icon);
  EXPECT_EQ(Front(), "");
  ASSERT_TRUE(WaitForRequest(TC_STATUS_MSG));
  server.Respond();
  WaitForDialog("TeamChestInfoDialog");
  EXPECT_FALSE(Event()->ShouldShowInfoPopupAutomatically) << "the player has now seen the chest";
}

// The second chest must stay closed even if the server doesn't know yet that the player has opened the first
// one.
TEST_F(TeamChestTest, PlayersCantOpenASecondChestInAnotherTeam) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->ClaimRewards({});
  Event()->LeaveTeam();
  Event()->InfoPopupDisplayedAutomatically();
  data.User.UpdateUserTeam(OtherTeam, "Owls", 2);
  for (const auto status : {Chest::ChestStatusClaimed, Chest::ChestStatusSucceed}) {
    wire::TcStatusResponseMessage reply = Status(status, Target);
    reply.teamInfo->id = OtherTeam;
    Event()->PersistTeamChestInfo(reply);
    EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusFinished);
    OpenInfoDialog();
    EXPECT_FALSE(Part("Unlocked").Active());
    CloseInfoDialog();
  }
}

TEST_F(TeamChestTest, ALateResponseAboutTheLastTeamIsIgnored) {
  Announce(12, 10 * Hour);
  while (!server.Requests().empty()) server.Respond();
  server.Reply(wire::MessageTypes::TC_STATUS_MSG, Status(Chest::ChestStatusSucceed, Target));
  BackendCaller::Send<TcGetStatusCommand>(Team, 12);
  server.Next();
  Event()->LeaveTeam();
  data.User.UpdateUserTeam(OtherTeam, "Owls", 2);
  server.Respond();
  EXPECT_FALSE(Event()->ChestEntity());
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusOpen);
}

TEST_F(TeamChestTest, AFullChestStaysActiveUntilItIsOpened) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  for (const int64_t expected : {12, 13}) {
    Announce(13, 5 * Day);
    EXPECT_EQ(Event()->EventId(), expected);
    if (expected == 12) Event()->ClaimRewards({});
  }
}

TEST_F(TeamChestTest, TheNextChestStartsWhenTheLastOneHasBeenOpened) {
  Announce(12, Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  clock.Advance(Hour);
  Announce(13, 5 * Day);
  while (!server.Next().messages.empty()) server.Respond();
  Event()->ClaimRewards({});
  ASSERT_TRUE(WaitForRequest(TC_CLAIM_MSG));
  server.Respond();
  EXPECT_EQ(Event()->EventId(), 13);
  EXPECT_EQ(server.NextCommands(), std::vector{TC_STATUS_MSG});
}

// The game keeps reporting an opened chest until the server confirms it, or until the next event starts.
TEST_F(TeamChestTest, AnUnconfirmedClaimEndsWithItsEvent) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  while (!server.Next().messages.empty()) server.Respond();
  Event()->ClaimRewards({});
  EXPECT_EQ(Chest::ClaimedTeamId(), Team);
  ASSERT_TRUE(WaitForRequest(TC_CLAIM_MSG));
  Announce(13, 5 * Day);
  EXPECT_EQ(Chest::ClaimedTeamId(), 0);
  Event()->ClaimRewards({});
  server.Respond();
  EXPECT_EQ(Chest::ClaimedTeamId(), Team) << "the server has only confirmed the first claim";
}

TEST_F(TeamChestTest, TheNextChestIsntReportedAsOpenedAfterAFullDisk) {
  Announce(12, Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, 100));
  Event()->ClaimRewards({});
  {
    const Transaction isLost(data.Database);
    Announce(13, 5 * Day);
  }
  EXPECT_EQ(Event()->EventId(), 13);
  EXPECT_EQ(Chest::ClaimedTeamId(), 0);
}

TEST_F(TeamChestTest, TheIconStaysForAWhileAfterTheEnd) {
  const engine::Node& icon = At(Icon);
  Announce(12, Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusOpen, 31));
  Step(2);
  EXPECT_TRUE(icon.Active());
  clock.Advance(2 * Hour);
  ASSERT_TRUE(Event());
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusFinished);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusFailed, 31));
  clock.Advance(4 * Day);
  EXPECT_FALSE(Event());
  EXPECT_EQ(StoredState(), "");
  clock.Advance(0.5);  // the server omits fractions of seconds
  Announce(12, 0);
  ASSERT_TRUE(Event());
  EXPECT_FALSE(Event()->ShouldShowInfoPopupAutomatically) << "an ended event that is still listed isn't new";
}

TEST_F(TeamChestTest, AChestThatWasntFilledIsReportedToAnalyticsOnce) {
  Announce(12, Hour);
  clock.Advance(2 * Hour);
  for (int i = 0; i < 2; ++i) Event()->PersistTeamChestInfo(Status(Chest::ChestStatusFailed, 31));
  EventSender::Dispose();
  EXPECT_EQ(std::ranges::count(EventSender::CachedEvents(), "TeamChest", &EventSender::CachedEvent::n), 1);
}

// The map's opening sequence may reach the chest between the responses about the event and about the chest.
TEST_F(TeamChestTest, ANewChestIsShownOnceItsStateHasArrived) {
  Announce(12, Day);
  Chain().StartAnimationFlowOnFocusIn();
  Step(30);
  EXPECT_EQ(Front(), "");
  Announce(12, Day + Hour);  // the end of the event has changed in the meantime
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusOpen, 34));
  Chain().StartAnimationFlowOnFocusIn();
  WaitForDialog("TeamChestInfoDialog");
}

// Players who reach the minimum level after the event have never heard of the chest.
TEST_F(TeamChestTest, AfterTheEndOnlyAFullChestOpensItsDialogByItself) {
  Announce(12, Hour);
  clock.Advance(2 * Hour);
  for (const auto& [status, dialog] : {std::pair{Chest::ChestStatusFailed, ""},
                                       std::pair{Chest::ChestStatusSucceed, "TeamChestInfoDialog"}}) {
    Event()->PersistTeamChestInfo(Status(status, Target));
    Chain().StartAnimationFlowOnFocusIn();
    Step(30);
    EXPECT_EQ(Front(), dialog);
  }
}

// Otherwise, the dialog would open later, for example when the player leaves the team.
TEST_F(TeamChestTest, ARunningEventIsShownEvenIfItsChestWasOpenedOnAnotherPhone) {
  Announce(12, Day);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusClaimed, Target, Chest::UserClaimed));
  Chain().StartAnimationFlowOnFocusIn();
  WaitForDialog("TeamChestInfoDialog");
}

TEST_F(TeamChestTest, AFullChestStaysEvenIfTheDevicesClockIsWrong) {
  Announce(12, Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  clock.Advance(4 * Day);
  ASSERT_TRUE(Event());
  AbstractEventManager::UpdateMapIcons();
  Step(2);
  EXPECT_TRUE(At(Icon).Active());
  clock.Advance(-4 * Day);
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusSucceed);
  clock.Advance(4 * Day);
  Event()->PersistTeamChestInfo({});
  EXPECT_FALSE(Event()) << "the server has confirmed the end";
}

TEST_F(TeamChestTest, AChestThatOthersHaveFilledComesBeforeTheNextOne) {
  for (const auto status : {Chest::ChestStatusFailed, Chest::ChestStatusSucceed}) {
    Announce(12, Hour);
    Event()->PersistTeamChestInfo(Status(Chest::ChestStatusOpen, 31));
    clock.Advance(Day);
    Announce(13, 5 * Day);
    while (!server.Next().messages.empty()) server.Respond();
    server.Reply(TC_STATUS_MSG, Status(status, Target));
    BackendCaller::Send<TcGetStatusCommand>(Team, 12);
    server.Respond();
    const bool isFull = status == Chest::ChestStatusSucceed;
    EXPECT_EQ(Event()->EventId(), isFull ? 12 : 13);
    EXPECT_EQ(server.NextCommands(), isFull ? std::vector<wire::MessageTypes>() : std::vector{TC_STATUS_MSG});
    Event()->LeaveTeam();
    GeneralEventManager::Instance()->Reset();
  }
}

TEST_F(TeamChestTest, AFullChestStaysActiveEvenIfItsStateCouldntBeStored) {
  Announce(12, Hour);
  clock.Advance(Hour);
  Chest& chest = *Event();
  data.Database.ExecuteQuery("pragma query_only = 1");
  EXPECT_THROW(chest.PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, 100)), SqliteException);
  data.Database.ExecuteQuery("pragma query_only = 0");
  Announce(13, 5 * Day);
  EXPECT_EQ(Event()->EventId(), 12);
}

// The result stays unknown, because the server still reports the chest as open, sends the state of another
// chest, or refuses the request.
TEST_F(TeamChestTest, AChestWithoutAKnownResultIsReplacedAfterADay) {
  for (const int reportedId : {12, 11, 0}) {
    SCOPED_TRACE(reportedId);
    wire::TcStatusResponseMessage status = Status(Chest::ChestStatusOpen, 31);
    status.eventId = reportedId;
    server.Reply(TC_STATUS_MSG, status);
    if (reportedId == 0) server.Refuse(TC_STATUS_MSG, wire::ResultCodes::RESULT_FAIL_GENERIC);
    Announce(12, Hour);
    clock.Advance(Hour);
    Announce(13, 5 * Day);
    for (const int64_t expected : {12, 13}) {
      BackendCaller::Send<TcGetStatusCommand>(Team, 12);
      while (!server.Next().messages.empty()) server.Respond();
      EXPECT_EQ(Event()->EventId(), expected);
      clock.Advance(Day);
    }
    GeneralEventManager::Instance()->Reset();
  }
}

TEST_F(TeamChestTest, AnOpenedChestThatCouldntBeStoredIsntReported) {
  Announce(12, Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  while (!server.Next().messages.empty()) server.Respond();
  {
    const Transaction isLost(data.Database);
    Event()->ClaimRewards({});
  }
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusSucceed);
  for (const wire::MessageTypes type : server.NextCommands()) EXPECT_NE(type, TC_CLAIM_MSG);
}

TEST_F(TeamChestTest, AnotherAccountDoesntSeeTheChest) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  data.Resets.ResetAll();
  EXPECT_FALSE(data.TeamChest.GetTeamChestEntity(12));
}

TEST_F(TeamChestTest, LeavingTheTeamResetsTheChest) {
  Announce(12, 10 * Hour);
  Event()->PersistTeamChestInfo(Status(Chest::ChestStatusSucceed, Target));
  Event()->LeaveTeam();
  EXPECT_FALSE(Event()->ChestEntity());
  EXPECT_EQ(Event()->TeamChestDisplayState(), Chest::DisplayStatusOpen);
  data.FastProperties.SetIsInSocialTeam(false);
  Tap(Icon);
  WaitForDialog("TeamChestJoinTeamDialog");
}

TEST_F(TeamChestTest, LeavingTheTeamInTheLastSecondRemovesTheChest) {
  Announce(12, 1);
  Event()->LeaveTeam();
  EXPECT_FALSE(Event());
}

}  // namespace
}  // namespace game
