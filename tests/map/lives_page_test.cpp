// The lives page: what it shows, and how players take lives from the inbox.
#include "map/lives_page_controller.h"

#include <gtest/gtest.h>

#include "cash/cash_comfig_help.h"
#include "data/keys.h"
#include "engine/texts.h"
#include "social/life_entry.h"
#include "social/lives_inbox.h"
#include "social/team_change.h"
#include "support/expect_failures.h"
#include "support/map_fixture.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {

struct LivesPageTest : testing::Test {
  LivesPageTest() { map.StepUntilSettled(); }

  // Opens the page. If it was already open, leaves it first, so that it is updated.
  void Open() {
    map.Pages().ShowPage(MapPage::Map);
    map.Pages().ShowPage(MapPage::Lives);
    map.Step(60);
  }
  void JoinTeam() {
    Team team;
    team.Id = 106;
    TeamChange::OnJoined(team, {});
  }
  // Puts a life from a teammate into the inbox.
  void Send(const std::string& messageId, const std::string& from = "Mara") {
    constexpr int64_t teammate = 1001;
    map.Run.Data->Inbox.AddEntry(from, messageId, teammate, InboxDAO::ASK_LIVES_TYPE);
  }
  void TakeFirstLife() {
    map.Tap(map.At("Pages/Lives/Inbox").GetInChildren<LifeEntry>()->Host().Find("Take")->WorldPosition());
  }
  std::string VisiblePanel() const {
    for (const char* panel : {"Inbox", "Again", "NoTeam", "Videos"})
      if (map.At("Pages/Lives/" + std::string(panel)).Active()) return panel;
    return "";
  }

  MapFixture map{{.LevelsWon = 4}};
  PlayerData& player = *map.Run.Data;
};

TEST_F(LivesPageTest, ShowsThePanelThatFitsThePlayersState) {
  Open();
  EXPECT_EQ(VisiblePanel(), "NoTeam");
  player.Once.CompleteKey(KeyHasJoinedTeam);
  Open();
  EXPECT_EQ(VisiblePanel(), "Again");
  JoinTeam();
  EXPECT_EQ(VisiblePanel(), "Inbox") << "the open page must react to a late response";
  map.Step(2);
  EXPECT_TRUE(map.At("Pages/Lives/Inbox/Empty").Active());
  map.Tap("Pages/Lives/Inbox/Empty/Button");
  EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Social);
}

TEST_F(LivesPageTest, KeepsItsScrollPositionWhenTheTeamServerReconnects) {
  JoinTeam();
  for (int i = 0; i < 20; ++i) Send(std::to_string(i));  // more than fit on the page
  Open();
  VerticalScrollController& list =
      *LivesPageController::Instance()->LivesInboxContainer->LivesScrollController;
  list.SetLocalPos(20);
  JoinTeam();
  EXPECT_EQ(list.Content->Position().y, 20);
}

// In cash mode, players can't take lives from the inbox, so the page offers videos instead.
TEST_F(LivesPageTest, OffersVideosInCashMode) {
  constexpr int maximumLives = 3, secondsForRefill = 600;
  player.Lives.SetDefaultData(maximumLives, secondsForRefill);  // as after a response in cash mode
  player.FastProperties.SetIsInSocialTeam(true);
  Send("1_1");
  Open();
  EXPECT_EQ(VisiblePanel(), "Videos");
  LivesPageController::Instance()->Refresh();
  EXPECT_FALSE(map.At("BottomPanel/Lives/Inbox").Active());
  EXPECT_EQ(player.Inbox.GetCount(), 1) << "the life must stay in the inbox";
  player.Lives.UseLife();
  map.Tap("Pages/Lives/Videos/Button");
  map.WaitForDialog("OutOfLiivesInCashMapDialog");
  EXPECT_EQ(map.Text("Ribbon/Title"), "More lives?") << "the player still has some lives";
}

TEST_F(LivesPageTest, LetsThePlayerTakeALifeOnceAndOnlyIfOneIsMissing) {
  Send("1_1", "<b>Bo</b>");
  Send("2_2");
  Open();
  EXPECT_EQ(map.At("Pages/Lives/Inbox").GetInChildren<LifeEntry>()->Name->Text(), "<b>Bo</b>");
  TakeFirstLife();
  EXPECT_EQ(player.Inbox.GetCount(), 2) << "the player's lives are full";

  player.Lives.UseLife();
  TakeFirstLife();
  EXPECT_EQ(player.Lives.GetNumberOfLives(), 5) << "full again";
  EXPECT_EQ(player.Inbox.GetCount(), 1);
  EXPECT_EQ(map.TextAt("BottomPanel/Lives/Inbox/Count"), "1");

  player.Lives.UseLife();
  player.Lives.UseLife();
  const int64_t last = *player.Inbox.GetAllEntries().front().Id;
  LivesInbox& inbox = *LivesPageController::Instance()->LivesInboxContainer;
  inbox.GetLife(last);
  inbox.GetLife(last);
  EXPECT_EQ(player.Lives.GetNumberOfLives(), 4) << "the same life must be added only once";
  EXPECT_EQ(VisiblePanel(), "NoTeam") << "the inbox is empty";
}

TEST_F(LivesPageTest, SaysIfALifeCantBeTakenBecauseTheDiskIsFull) {
  ::support::ExpectFailures();
  Send("1_1");
  player.Lives.UseLife();
  Open();
  player.Database.ExecuteQuery("pragma query_only = 1");
  TakeFirstLife();
  EXPECT_EQ(map.TextAt("Toast/Message/Text"), engine::Term("Error_TryAgain"));
  EXPECT_EQ(player.Lives.GetNumberOfLives(), 4);
  player.Database.ExecuteQuery("pragma query_only = 0");
}

}  // namespace
}  // namespace game
