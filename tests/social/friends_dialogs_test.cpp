// Dialogs that show the player's friends, and the one for changing the nickname.
#include <gtest/gtest.h>

#include "backend/network_helper.h"
#include "engine/keyboard.h"
#include "map/ranking/facebook_leaderboard_tab_page.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "shell/camera_helper.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/high_scores_panel.h"
#include "social/friends/highscore_friend_display.h"
#include "support/facebook_server.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "ui/input_field.h"
#include "ui/player_row.h"
#include "ui/scroll_controller.h"
#include "ui/sprite_button.h"
#include "wire/leaderboard_messages.h"
#include "wire/nickname_messages.h"

namespace game {
namespace {

using enum wire::MessageTypes;

struct FriendsDialogs : testing::Test, MapFixture {
  using MapFixture::Run;
  support::FakeGameServer server;
  std::optional<support::FacebookServer> facebook{std::in_place};

  static constexpr int Level = 5, OwnScore = 1000;

  FriendsDialogs() : MapFixture({.LevelsWon = 12}) {
    NetworkHelper::Connected = true;
    Run.Data->User.UserId = 7;
    Run.Data->User.UpdateNickName("Robin");
    Run.Data->Levels.SaveOrUpdateLevel(Level, OwnScore, 3);
    StepUntilSettled();
  }
  // Opens the dialog before a level, which contains the strip with the scores of friends.
  void OpenLevelDialog() {
    Manager().OnLevelStopClick(Level);
    WaitForDialog("PrelevelDialog");
    Step(30);  // the strip slides in
  }
  void Connect() {
    Run.Data->User.FacebookId = "9001";
    Run.Data->User.FacebookToken = support::FacebookServer::Token;
    FacebookSession::Instance()->LogIn({}, [](bool) {});
  }
  // Responds to a request to Facebook with `count` friends, whose ids start at 9002.
  void SendFriends(const std::string& key, int count) {
    std::string all;
    for (int i = 0; i < count; ++i) {
      all += i ? "," : "";
      all += engine::Format(R"({{"id": "{0}", "name": "Friend{1} Smith"}})", 9002 + i, i);
    }
    RespondUntil("/me?");
    server.FakeHttp::Respond(200, "{\"" + key + "\": {\"data\": [" + all + "]}}");
  }
  // Responds to all requests until there is one for this address, which is left pending.
  void RespondUntil(std::string_view address) {
    for (int i = 0; i < 100; ++i) {
      if (server.Requests().empty()) Step();
      if (server.Requests().empty()) continue;
      const std::string& url = server.Requests().front().Request.Url;
      if (url.find(address) != url.npos) return;
      RespondToNext();
    }
    FAIL() << "no request for " << address;
  }
  void RespondToNext() {
    if (server.Requests().front().Request.Url.ends_with("command"))
      server.Respond();
    else
      server.FakeHttp::Respond(404);
  }
  // Returns the cards on the strip, from left to right.
  std::string Cards() {
    std::map<float, std::string> cards;
    for (const auto* card : Part("Friends").GetAllInChildren<HighscoreFriendDisplay>())
      cards[card->Host().Position().x] =
          card->NoText->Text() + " " + card->NameText->Text() + " " + card->ScoreText->Text() + ", ";
    std::string all;
    for (const auto& [x, card] : cards) all += card;
    return all;
  }
  bool IsStripVisible() {
    return Part("Friends").Active() && Part("Friends").WorldPosition().y > CameraHelper->Bottom.y;
  }
};

TEST_F(FriendsDialogs, ShowTheScoresOfFriendsInOrder) {
  Connect();
  OpenLevelDialog();
  EXPECT_FALSE(IsStripVisible()) << "there are no scores yet";
  SendFriends("friends", 2);
  server.Reply(GET_FRIENDS_SCORES_MSG,
               wire::GetFriendsScoresResponseMessage{{{"9002", 21480}, {"9003", 900}}});
  RespondUntil("picture");
  EXPECT_TRUE(StepUntil([this] { return IsStripVisible(); }));
  EXPECT_EQ(Cards(), "1 Friend0 21,480, 2 You! 1,000, 3 Friend1 900, ");
  Press("Friends");
  Step(30);  // time to close
  EXPECT_EQ(Front(), "PrelevelDialog") << "a tap on the strip must not close the dialog";
}

TEST_F(FriendsDialogs, ScrollALongStripToThePlayerAndCreateFewCards) {
  Connect();
  OpenLevelDialog();
  SendFriends("friends", 1);
  wire::GetFriendsScoresResponseMessage scores;  // half of the friends have a higher score than the player
  for (int i = 0; i < 40; ++i) scores.scores.push_back({std::to_string(9100 + i), OwnScore + 20 - i});
  server.Reply(GET_FRIENDS_SCORES_MSG, scores);
  RespondUntil("picture");
  EXPECT_TRUE(StepUntil([this] { return IsStripVisible(); }));
  const auto& strip = *Part("Friends").GetInChildren<HighScoresPanel>();
  EXPECT_NE(Cards().find("You!"), std::string::npos);
  EXPECT_EQ(Cards().find("1 No Name 1,020"), std::string::npos);
  EXPECT_LT(Part("Friends").GetAllInChildren<HighscoreFriendDisplay>().size(), 9u);
  strip.ScrollController->SetPos(0);
  Step(2);
  EXPECT_EQ(Cards().find("1 No Name 1,020"), 0u);
}

TEST_F(FriendsDialogs, LeadToARankingByLevels) {
  Connect();
  server.Reply(GET_FACEBOOK_LEADERBOARD_MSG,
               wire::GetFacebookLeaderboardResponseMessage{
                   {{.facebookId = "9002", .level = 5}, {.facebookId = "9003", .level = 50}}});
  Pages().ShowPage(MapPage::Leaderboard);
  RespondUntil("/me?");
  server.FakeHttp::Respond(200, R"({"name": "Robin"})");
  SendFriends("friends", 2);
  for (int i = 0; i < 30; ++i, Step())
    while (!server.Requests().empty()) RespondToNext();
  LeaderboardPageController::Instance()->CurrentFacebookLeaderboardTabPage->Activate();
  std::map<float, std::string> names;
  for (const auto* row : At("Pages/Leaderboard/Content/Friends/List/Content").GetAllInChildren<PlayerRow>())
    names[-row->Host().Position().y] = row->NicknameOtherText->Text();
  ASSERT_EQ(names.size(), 3u);
  EXPECT_EQ(names.begin()->second, "Friend1 S.");
  EXPECT_EQ(names.rbegin()->second, "Friend0 S.");
}

TEST_F(FriendsDialogs, HideTheStripIfFacebookIsntAvailable) {
  OpenLevelDialog();
  EXPECT_TRUE(IsStripVisible()) << "the strip offers to connect";
  Run.Dialogs.CloseCurrentDialog();
  SetKey("Facebook", "");
  OpenLevelDialog();
  EXPECT_FALSE(IsStripVisible());
  engine::Camera::SetWindowSize({1080, 3000});
  Step(2);
  EXPECT_FALSE(IsStripVisible()) << "the strip must stay hidden in a higher window";
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST_F(FriendsDialogs, KeepTheirButtonsClearOfTheStripInAWideWindow) {
  engine::Camera::SetWindowSize({1920, 1080});
  OpenLevelDialog();
  EXPECT_TRUE(IsStripVisible());
  Press("Play");
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, Level);
  engine::Camera::SetWindowSize({1080, 1920});
}

TEST_F(FriendsDialogs, OfferToConnectAgainAfterFacebookHasRejectedTheToken) {
  Connect();
  OpenLevelDialog();
  RespondUntil("/me?");
  server.FakeHttp::Respond(400, R"({"error": {"type": "OAuthException", "code": 190}})");
  EXPECT_TRUE(StepUntil([this] { return IsStripVisible(); }));
  EXPECT_TRUE(Part("Friends/Connect").Active());
  Connect();
  Run.Dialogs.ShowDialog("FacebookConnectedDialog");
  WaitForDialog("FacebookConnectedDialog");
  Run.Dialogs.CloseCurrentDialog();
  SendFriends("friends", 2);  // fails unless the game requests the friends again
}

TEST_F(FriendsDialogs, InviteFiftyFriendsAtATime) {
  Connect();
  Run.Dialogs.ShowDialog("FacebookInviteFriendsDialog");
  WaitForDialog("FacebookInviteFriendsDialog");
  Press("Send");
  EXPECT_TRUE(facebook->Sent.empty()) << "the friends haven't been loaded yet";
  SendFriends("invitable_friends", 121);
  Step(5);
  EXPECT_EQ(Text("List/Rows/Content/invite_row/Left/Name"), "Friend0 Smith");
  RespondUntil("/9002/picture");
  Press("List/Rows/Content/invite_row/Left");  // deselects the first friend; all were selected
  Press("Send");
  Step(5);
  std::string sent;
  for (const FacebookRequest& request : facebook->Sent)
    sent += std::to_string(request.Recipients.size()) + " ";
  EXPECT_EQ(sent, "50 50 20 ");
  EXPECT_EQ(Front(), "");
}

TEST_F(FriendsDialogs, InviteNobodyTwiceAndSayIfThereIsNobodyToInvite) {
  Connect();
  facebook->RespondsAtOnce = false;
  for (const int friends : {3, 0}) {
    FBFriendsManager::Reset();
    Run.Dialogs.ShowDialog("FacebookInviteFriendsDialog");
    WaitForDialog("FacebookInviteFriendsDialog");
    SendFriends("invitable_friends", friends);
    Step(5);
    EXPECT_EQ(Part("Empty").Active(), friends == 0);
    const engine::Vec2 send(Part("Send").WorldPosition());
    for (int tap = 0; tap < 2; ++tap) Tap(send);
    Run.Dialogs.CloseCurrentDialog();
    Step(5);
  }
  EXPECT_EQ(facebook->Sent.size(), 1u);
}

TEST_F(FriendsDialogs, ChangeANicknameThatWasTypedTwiceAndConfirmed) {
  Run.Dialogs.ShowDialog("ChangeNameUserDialog");
  WaitForDialog("ChangeNameUserDialog");
  const auto type = [&](const std::string& name) {
    auto& input = *Part("Main/Enter/Name").Get<InputField>();
    input.SetText(name);
    input.OnValueChanged();
    engine::Keyboard::Instance().PressEnter();  // closes the field, which the next prompt opens again
    Step();
    Press("Main/Continue");
    Step(30);
  };
  type("Zo");  // too short
  type("Zora");
  type("Zoe");
  EXPECT_TRUE(Part("Main/Enter").Active()) << "the two names differ";
  type("Zora");
  engine::Keyboard::Instance().Type("Z");
  engine::Keyboard::Instance().Compose("ora", 0);
  Step();
  EXPECT_TRUE(Part("Main/Continue/On").Active()) << "the composed letters count";
  Press("Main/Continue");
  Step(30);
  ASSERT_TRUE(Part("Main/Sure").Active());
  Tap(engine::Vec2(Part("Main/Yes").WorldPosition()));
  EXPECT_TRUE(Part("Main/Yes/On").Active()) << "a double tap on \"Continue\" must not confirm";
  EXPECT_EQ(Text("Main/Sure/Name"), "Zora");
  server.Reply(CHANGE_NICKNAME_MSG, wire::ChangeNicknameResponseMessage{.error = 0});
  Press("Main/Yes");
  EXPECT_EQ(server.Body<wire::ChangeNicknameMessage>().nickname, "Zora");
  server.Respond();
  Step(30);
  EXPECT_EQ(Run.Data->User.NickName(), "Zora");
  Press("Success/Button");
  Step(5);
  EXPECT_EQ(Front(), "");
}

}  // namespace
}  // namespace game
