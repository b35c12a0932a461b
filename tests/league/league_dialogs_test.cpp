// Dialogs and map displays of the league and the star tournament. The test supplies the game server's
// responses.
#include <gtest/gtest.h>

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "board/level_outcome.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/tessary_date_time.h"
#include "dialogs/prelevel_dialog.h"
#include "engine/clock.h"
#include "engine/keyboard.h"
#include "engine/texts.h"
#include "events/event_commands.h"
#include "league/league_player.h"
#include "league/ranked_entry.h"
#include "league/star_tournament_event_manager.h"
#include "map/more_levels_dialog_animation.h"
#include "support/event_fixture.h"
#include "support/expect_failures.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "ui/input_field.h"
#include "ui/player_row.h"
#include "ui/tessary_scene_manager.h"
#include "ui/vertical_scroll_controller.h"
#include "wire/nickname_messages.h"

namespace game {
namespace {

using ::support::FakeGameServer;
using ::support::LeagueDuration;
using ::support::LeagueStatus;
using ::support::Member;
using ::support::PlayerId;
using enum ClStatusType;
using enum wire::MessageTypes;

constexpr const char* StageButton = "Pages/Map/Bottom/StageButton";

// Returns the player's group in the league.
wire::ClLeaderboard Group(std::vector<wire::ClMember> members) {
  return {::support::GroupId, std::move(members)};
}

void OpenLeague() { ChampionsLeagueHelper::Instance()->UpdateStatusFromBackend(LeagueStatus(OPEN)); }

// Joins an open league that has these members.
ChampionsLeagueHelper& JoinLeague(std::vector<wire::ClMember> members) {
  OpenLeague();
  ChampionsLeagueHelper& league = *ChampionsLeagueHelper::Instance();
  league.JoinChampionsLeague(Group(std::move(members)));
  return league;
}

struct LeagueDialogsTest : testing::Test {
  ~LeagueDialogsTest() override {
    Server.reset();
    Map.reset();
    engine::ResetPerRun();
  }
  // Opens the map for a player who has won every level.
  void Open(std::function<void()> before) {
    Map = std::make_unique<MapFixture>(MapFixture::Setup{.BeforeOpening = [&](PlayerData& data) {
      NetworkHelper::Connected = true;
      MoreLevelsDialogAnimation::WasShown = true;
      ::support::WinEveryLevel(data);
      before();
    }});
    Server = std::make_unique<FakeGameServer>();
  }
  void Write(const char* field, const std::string& text) {
    InputField& input = *Map->Part(field).Get<InputField>();
    input.SetText(text);
    input.OnValueChanged();
  }
  void FailRequest() {
    Server->Next();
    Server->Respond(503);
  }
  // Opens the map after a league in which the player has won the first prize.
  void OpenAfterVictory() {
    Open([] {
      JoinLeague({Member(PlayerId, 5), Member(8, 4)}).UpdateStatusFromBackend(LeagueStatus(FINISHED));
    });
  }
  // Responds to requests until one of this type arrives. Returns whether it does.
  bool RespondUntil(wire::MessageTypes command) {
    for (int i = 0; i < 20 && !std::ranges::count(Server->NextCommands(), command); ++i)
      if (!Server->Requests().empty()) Server->Respond();
    return std::ranges::count(Server->NextCommands(), command) > 0;
  }
  // Returns the place, name and score in each visible row of a ranking.
  std::string Rows() const {
    std::map<float, std::string> rows;
    for (const auto* entry : Map->Part("List").GetAllInChildren<RankedEntry>()) {
      const PlayerRow& row = *entry->Row;
      const bool isOwn = row.NicknameSelfText->Host().Active();
      rows[-entry->Host().WorldPosition().y] =
          row.RankText->Text() + " " + (isOwn ? row.NicknameSelfText : row.NicknameOtherText)->Text() + " " +
          entry->ScoreText->Text() + ", ";
    }
    std::string all;
    for (const auto& [y, row] : rows) all += row;
    return all;
  }
  bool IsShown(const char* path) const { return Map->Part(path).Active(); }
  int Coins() const { return Map->Run.Data->Inventory.GetItemAmount(InventoryItemType::Coins); }

  engine::FakeClock Clock;
  std::unique_ptr<MapFixture> Map;
  std::unique_ptr<FakeGameServer> Server;
};

TEST_F(LeagueDialogsTest, WithoutALeagueTheMapLooksAsUsual) {
  Open([] {});
  EXPECT_FALSE(Map->At(StageButton).Active());
  EXPECT_FALSE(Map->At("Pages/Map/Bottom/LeagueRank").Active());
  EXPECT_TRUE(Map->At("Pages/Map/Bottom/LevelButton").Active());
  EXPECT_TRUE(Map->At("Pages/Map/Bottom/LevelChest").Active());
}

TEST_F(LeagueDialogsTest, APlayerEntersTheLeagueWithANickname) {
  Open(OpenLeague);
  Map->WaitForDialog("CLEnterenceDialog");
  EXPECT_FALSE(IsShown("Close"));
  Map->Press("Enter");
  EXPECT_EQ(Server->NextCommands(), (std::vector{SYNC_LEVEL_MSG, CL_JOIN_MSG}));
  FailRequest();
  EXPECT_FALSE(IsShown("Cover"));
  EXPECT_TRUE(IsShown("Close")) << "after a failure, the player can close the dialog";

  Map->Press("Enter");
  Server->Reply(CL_JOIN_MSG, wire::ClJoinResponseMessage{wire::ClJoinStatusType::NO_NICKNAME});
  Server->Respond();
  Map->Step(60);
  EXPECT_FALSE(IsShown("Loading"));
  Write("Nickname/Field", " Zoe  Stern");
  Map->Press("Nickname/Continue");
  EXPECT_EQ(Server->Body<wire::ClJoinMessage>().nickname, "Zoe Stern");
  Server->Respond();  // the nickname is rejected
  Map->Step();
  EXPECT_EQ(Map->TextAt("Toast/Message/Text"), engine::Term("Error_InvalidName"));
  EXPECT_TRUE(engine::Keyboard::Instance().IsOpen()) << "the player can type another nickname at once";
  Map->Press("Nickname/Continue");
  Server->Reply(CL_JOIN_MSG, wire::ClJoinResponseMessage{.leaderboard = Group({Member(PlayerId, 1)})});
  Map->Run.Dialogs.ShowDialog("PurchaseSuccessDialog");  // for a purchase that was completed late
  Server->Respond();
  EXPECT_EQ(Server->NextCommands(), std::vector{CL_STATUS_MSG});
  EXPECT_EQ(Server->Body<wire::ClStatusMessage>().maxLevel, ::support::LastLevel);
  FailRequest();
  Map->Run.Dialogs.CloseCurrentDialog();
  Map->StepUntilSettled();
  EXPECT_EQ(Map->Front(), "");
  EXPECT_TRUE(Map->At(StageButton).Active());
}

TEST_F(LeagueDialogsTest, TheMapShowsThePlayersPlaceAndOpensTheNextStage) {
  Open([] { JoinLeague({Member(PlayerId, 1)}); });
  Map->StepUntilSettled();
  EXPECT_EQ(Map->TextAt("Pages/Map/Bottom/LeagueRank/Button/Rank"), "#1");
  EXPECT_EQ(Map->TextAt(std::string(StageButton) + "/Button/Face/Text"), "Stage 1");
  Map->Tap(std::string(StageButton) + "/Button");
  Map->WaitForDialog("CLPrelevelDialog");
  EXPECT_EQ(Map->Text("Ribbon/Title"), "Stage 1");
  EXPECT_EQ(PrelevelDialog::ChosenLevel, 12) << "the level of the first stage";
}

TEST_F(LeagueDialogsTest, TheDialogCanBeClosedIfTheEntryCantBeStored) {
  ::support::ExpectFailures();
  Open(OpenLeague);
  Map->WaitForDialog("CLEnterenceDialog");
  Map->Press("Enter");
  Server->Reply(CL_JOIN_MSG, wire::ClJoinResponseMessage{.leaderboard = Group({Member(PlayerId, 1)})});
  Server->Next();  // the request has been sent
  Map->Run.Data->Database.ExecuteQuery("pragma query_only = 1");
  Server->Respond();
  Map->Step();
  EXPECT_FALSE(IsShown("Cover"));
  EXPECT_TRUE(IsShown("Close"));
}

TEST_F(LeagueDialogsTest, TheRankingIsUpdatedWhenItOpens) {
  Open([] { JoinLeague({Member(PlayerId, 1), Member(8, 2)}); });
  Map->StepUntilSettled();
  Server->Reply(CL_GET_LEADERBOARD_MSG, wire::ClGetLeaderboardResponseMessage{
                                            Group({Member(PlayerId, 1), Member(8, 2), Member(9, 3)})});
  for (const bool hasServer : {true, false}) {
    Map->Tap("Pages/Map/Bottom/LeagueRank/Button");
    EXPECT_TRUE(RespondUntil(CL_GET_LEADERBOARD_MSG));
    if (hasServer)
      Server->Respond();
    else
      FailRequest();
    Map->WaitForDialog("CLLeaderboardDialog");
    EXPECT_EQ(Rows(), "1 Player 9 3, 2 Player 8 2, 3 Player 7 1, ");
    Map->Press("Close");
  }
}

TEST_F(LeagueDialogsTest, TheRankingIsShownEvenIfTheDiskIsFull) {
  ::support::ExpectFailures();
  Open([] { JoinLeague({Member(PlayerId, 1)}); });
  Map->StepUntilSettled();
  Map->Tap("Pages/Map/Bottom/LeagueRank/Button");
  ASSERT_TRUE(RespondUntil(CL_GET_LEADERBOARD_MSG));
  Server->Reply(CL_GET_LEADERBOARD_MSG,
                wire::ClGetLeaderboardResponseMessage{Group({Member(PlayerId, 1), Member(8, 2)})});
  Map->Run.Data->Database.ExecuteQuery("pragma query_only = 1");
  Server->Respond();
  Map->WaitForDialog("CLLeaderboardDialog");
  EXPECT_EQ(Rows(), "1 Player 8 2, 2 Player 7 1, ");
}

// The league may end while the player is playing a stage.
TEST_F(LeagueDialogsTest, TheWinDialogShowsWhichStageWasPlayed) {
  constexpr int stars = 3;
  Open([] { JoinLeague({Member(PlayerId, 1)}).IncreaseLevelIndex(stars); });
  Map->StepUntilSettled();
  Map->Tap(std::string(StageButton) + "/Button");
  Map->WaitForDialog("CLPrelevelDialog");
  EXPECT_EQ(Map->Text("Ribbon/Title"), "Stage 2");
  Map->Press("Play");
  ASSERT_TRUE(Map->StepUntil([] { return TessarySceneManager::CurrentScene == Scenes::GamePlay; }));
  Level& level = *LevelBuilder::ActiveLevel();
  EXPECT_EQ(level.Attempt.LevelNo, 13) << "the level of the second stage";
  EXPECT_EQ(level.MovesLeft(), level.LevelMoves + 3) << "the extra moves of the second stage";
  ChampionsLeagueHelper::Instance()->UpdateStatusFromBackend(LeagueStatus(CLOSED));
  level.ShowWinDialog(false);
  EXPECT_EQ(Map->Front(), "CLWinDialog");
  EXPECT_EQ(Map->Text("Title"), "Stage 2");
  EXPECT_FALSE(LevelBuilder::LastLevel->MovedToNextLevel) << "the map has no next stage to show";
}

TEST_F(LeagueDialogsTest, ThePrizeIsPaidWhenTheServerAgrees) {
  OpenAfterVictory();
  Map->WaitForDialog("CLRewardsDialog");
  EXPECT_EQ(Map->Text("Place/Rank"), "#1");
  const int before = Coins();
  Map->Press("Claim");
  FailRequest();
  EXPECT_FALSE(IsShown("Blocker"));
  EXPECT_EQ(Map->Front(), "CLRewardsDialog");
  EXPECT_TRUE(IsShown("Close")) << "after a failure, the player can close the dialog";
  EXPECT_EQ(Coins(), before);

  TessaryDateTime::UpdateTime(DateTimeExtensions::Now());
  Map->Press("Claim");
  Server->Respond();
  EXPECT_EQ(Coins(), before + ::support::FirstPrize);
  EXPECT_EQ(ChampionsLeagueHelper::Status(), CLOSED);
  Server->Reply(CL_STATUS_MSG, LeagueStatus(FINISHED));
  EXPECT_TRUE(RespondUntil(CL_STATUS_MSG)) << "the next league may be open";
  Server->Respond();
  EXPECT_FALSE(ChampionsLeagueHelper::CanClaimRewards()) << "a paid prize can't be claimed again";
  EXPECT_TRUE(RespondUntil(CL_CLAIM_MSG));
  Map->StepUntilSettled();
  EXPECT_EQ(Map->TextAt("Pages/Map/Bottom/LeagueRank/Button/Time"), "Finished");
}

TEST_F(LeagueDialogsTest, TheResultIsRequestedUntilTheServerHasIt) {
  Open([] { JoinLeague({Member(PlayerId, 5), Member(8, 4)}); });
  Map->StepUntilSettled();
  Clock.Advance(LeagueDuration);
  wire::ClStatusResponseMessage status = LeagueStatus(CONNECTED);
  status.duration = 0;
  Server->Reply(CL_STATUS_MSG, status);
  for (const bool hasResult : {false, false, true}) {
    for (int frame = 0; frame < 61 * 60 && Server->Requests().empty(); ++frame)
      Map->Step();  // about a minute
    ASSERT_EQ(Server->NextCommands(), std::vector{CL_STATUS_MSG});
    if (hasResult) Server->Reply(CL_STATUS_MSG, LeagueStatus(FINISHED));
    engine::Loop::Instance()->Pause(true);  // the player leaves the game and returns
    engine::Loop::Instance()->Pause(false);
    Server->Respond();
    if (hasResult) break;
    Map->Step(30 * 60);
    EXPECT_TRUE(Server->Requests().empty()) << "the game must ask only once a minute";
  }
  Map->WaitForDialog("CLRewardsDialog");
}

TEST_F(LeagueDialogsTest, TheResultOfAnExtendedLeagueIsRequestedAtItsNewEnd) {
  Open([] { JoinLeague({Member(PlayerId, 5)}); });
  Map->StepUntilSettled();
  wire::ClStatusResponseMessage status = LeagueStatus(CONNECTED);
  status.duration = 5;
  Server->Reply(CL_STATUS_MSG, status);
  for (const int64_t secondsLeft : {LeagueDuration, status.duration}) {
    Clock.Advance(secondsLeft);
    Map->Step(3 * 60);
    ASSERT_EQ(Server->NextCommands(), std::vector{CL_STATUS_MSG});
    Server->Respond();
  }
}

// The map is reloaded before the response to the claim arrives, so it offers the prize again.
TEST_F(LeagueDialogsTest, APrizePaidByALateResponseIsntPaidAgain) {
  OpenAfterVictory();
  Map->WaitForDialog("CLRewardsDialog");
  const int before = Coins();
  Map->Press("Claim");
  ASSERT_EQ(Server->NextCommands(), std::vector{CL_CLAIM_MSG});
  TessarySceneManager::Load(Scenes::Map);
  Map->Step(60);
  Map->WaitForDialog("CLRewardsDialog");
  Server->Respond();
  EXPECT_EQ(Coins(), before + ::support::FirstPrize);
  Map->Press("Claim");
  while (!Server->Next().messages.empty()) Server->Respond();
  Map->Step(60);
  EXPECT_EQ(Map->Front(), "");
  EXPECT_EQ(Coins(), before + ::support::FirstPrize);
}

struct StarTournamentDialogsTest : LeagueDialogsTest {
  static constexpr int Duration = 20'000;  // seconds
  static void BeginTournament() {
    EventDataHelper::Instance()->UpdateEventsFromBackend(
        {support::EventFixture::Event(812, GeneralEventManager::STAR_TOURNAMENT, Duration)});
  }
  // Returns the player's group of twelve. The player, who has no nickname, is in tenth place: behind three
  // players with more stars, and six with the same number of stars and smaller ids.
  static wire::StStatusResponseMessage Status() {
    wire::StStatusResponseMessage reply{
        .status = TournamentEventManager::StatusJoined, .groupId = 903, .rank = 10};
    for (int id = 12; id > 0; --id)
      reply.members.push_back(
          {.userId = id, .nickname = id == PlayerId ? "" : "Player", .starCount = id > 9 ? 8 : 3});
    return reply;
  }
  void OpenWithGroup() {
    Open([] {
      BeginTournament();
      GeneralEventManager::StarTournament()->UpdateFromBackend(Status());
    });
    Map->WaitForDialog("StarTournamentInfoDialog");
    Server->Reply(ST_STATUS_MSG, Status());
    Server->Respond();
    Map->Step(3);
  }
  // Ends the tournament. The server no longer lists it.
  void EndTournament() {
    Clock.Advance(Duration);
    Server->Reply(GET_EVENTS_MSG, wire::GetEventsResponseMessage{});
    CommandList commands;
    AddEventCommands(commands);
    BackendCaller::Send(std::move(commands));
    Server->Respond();
  }
};

TEST_F(StarTournamentDialogsTest, ThePlayersOwnRowStaysVisible) {
  OpenWithGroup();
  EXPECT_EQ(Map->Text("Place/Number"), "10");
  EXPECT_TRUE(IsShown("Mask"));
  auto* list = Map->Part("List/Rows").Get<VerticalScrollController>();
  list->ScrollToBottom();
  EXPECT_FALSE(IsShown("Mask")) << "the real row is visible";
  list->ScrollToTop();
  EXPECT_TRUE(IsShown("Mask"));
  EXPECT_TRUE(Rows().starts_with("1 Player 8, 2 Player 8, 3 Player 8, 4 Player 3, ")) << Rows();
}

TEST_F(StarTournamentDialogsTest, AnUnknownRankingClosesEvenIfAnotherDialogCoversIt) {
  Open(BeginTournament);
  Map->WaitForDialog("StarTournamentAnnouncementDialog");
  Map->Run.Dialogs.ShowDialog("StarTournamentInfoDialog");
  Map->WaitForDialog("StarTournamentInfoDialog");
  Map->Run.Dialogs.ShowDialog("PurchaseSuccessDialog");
  FailRequest();
  Map->Run.Dialogs.CloseCurrentDialog();
  Map->WaitForDialog("StarTournamentAnnouncementDialog");
}

// The tournament ends while the map is open.
TEST_F(StarTournamentDialogsTest, ALateResultIsShown) {
  OpenWithGroup();
  Map->Run.Data->User.UpdateNickName("Zoe");
  Map->Press("Close");
  Map->StepUntilSettled();
  EndTournament();
  Map->WaitForDialog("StarTournamentRewardsDialog");
  EXPECT_TRUE(RespondUntil(ST_STATUS_MSG));
  Server->Respond();
  Map->Step(60);
  Map->Press("Button");
  Map->StepUntilSettled();
  Map->Tap("Pages/Map/Top/StarTournament");
  Map->WaitForDialog("StarTournamentResultDialog");  // the player can see the result again
  EXPECT_TRUE(Rows().starts_with("1 Player 8, ")) << Rows();
}

TEST_F(StarTournamentDialogsTest, TheIconDisappearsWhenItIsTappedTooLateToJoin) {
  Open(BeginTournament);
  Map->WaitForDialog("StarTournamentAnnouncementDialog");
  Map->Run.Dialogs.CloseCurrentDialog();
  Map->StepUntilSettled();
  Clock.Advance(Duration);
  Map->Tap("Pages/Map/Top/StarTournament");
  EXPECT_FALSE(Map->At("Pages/Map/Top/StarTournament").Active());
}

TEST_F(StarTournamentDialogsTest, APlayerWithoutANicknameIsAskedForOneAndSeesTheRankingAgain) {
  OpenWithGroup();
  Map->Press("Close");
  Map->WaitForDialog("StarTournamentCreateUserDialog");
  EXPECT_TRUE(Map->Chain().AnimationFlowInProgress) << "the map waits for the last dialog";
  EXPECT_TRUE(IsShown("Close")) << "the nickname is optional";
  Write("Field", "Zoe");
  Map->Press("Continue");
  Server->Reply(CREATE_SOCIAL_USER_MSG, wire::CreateSocialUserResponseMessage{.error = 1});
  Server->Respond();
  EXPECT_TRUE(engine::Keyboard::Instance().IsOpen()) << "the player can type another nickname at once";
  Map->Press("Continue");
  Server->Reply(CREATE_SOCIAL_USER_MSG, wire::CreateSocialUserResponseMessage{});
  Server->Respond();
  Map->WaitForDialog("StarTournamentInfoDialog");
  EXPECT_EQ(Map->Run.Data->User.NickName(), "Zoe");
  Server->Respond();
  Map->Press("Close");
  Map->StepUntilSettled();
}

}  // namespace
}  // namespace game
