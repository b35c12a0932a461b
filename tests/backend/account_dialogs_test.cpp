// Dialogs that send requests to the game server.
#include <gtest/gtest.h>

#include "backend/game_reloader.h"
#include "backend/link_device_dialogs.h"
#include "backend/network_helper.h"
#include "backend/support_dialog.h"
#include "engine/keyboard.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "shell/log_manager.h"
#include "social/friends/facebook_dialogs.h"
#include "social/friends/login_utils.h"
#include "social/social_helper.h"
#include "support/facebook_server.h"
#include "support/fake_game_server.h"
#include "support/map_fixture.h"
#include "ui/fading_and_floating_text.h"
#include "ui/input_field.h"
#include "ui/loading_screen_displayer.h"
#include "ui/toast_manager.h"
#include "wire/progress_messages.h"
#include "wire/session_messages.h"
#include "wire/support_messages.h"

namespace game {
namespace {

using enum wire::MessageTypes;

struct AccountDialogs : testing::Test, MapFixture {
  using MapFixture::Run;
  support::FakeGameServer server;

  AccountDialogs() : MapFixture({.LevelsWon = 12}) {
    Run.Data->User.UserId = 7;
    engine::Template::Find("Shell/LoadingScreen")->Instantiate();
    StepUntilSettled();
  }
  void Open(std::string_view dialog) {
    Run.Dialogs.ShowDialog(dialog);
    Step(30);
  }
  void Write(std::string_view field, const std::string& text) {
    auto& input = *Part(field).Get<InputField>();
    input.SetText(text);
    input.OnValueChanged();
  }
  // Responds to all requests until the game sends this command, to which the test responds itself.
  void RespondUntil(wire::MessageTypes command) {
    for (int i = 0; i < 60 && server.NextCommands() != std::vector{command}; ++i) {
      if (server.Requests().empty())
        Step();
      else
        server.Respond();
    }
    ASSERT_EQ(server.NextCommands(), std::vector{command});
  }
};

TEST_F(AccountDialogs, MoveTheGameToAnotherPhone) {
  Open("LinkDeviceDialog");
  server.Reply(LINK_DEVICE_GENERATE_TICKET_MSG, wire::LinkDeviceGenerateTicketResponseMessage{"435433", {}});
  Press("Old");
  RespondUntil(LINK_DEVICE_GENERATE_TICKET_MSG);
  server.Respond();
  Step(30);
  ASSERT_EQ(Front(), "LinkDeviceShowPinDialog");
  EXPECT_EQ(Text("Code"), "435433");
  EXPECT_NE(Text("Time/Left"), "00:00");

  Run.Dialogs.CloseCurrentDialog();
  Open("LinkDeviceDialog");
  Press("New");
  Step(30);
  ASSERT_EQ(Front(), "LinkDeviceEnterPinDialog");
  EXPECT_NE(Text("Message").find("13"), std::string::npos) << "the level that will be replaced must be shown";
  Write("Code", "435433 ");
  server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{"ok 9 token", {}});
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.levelProgress = {{30, 1, 1}},
                                             .inventory = wire::InventoryMetaData{.coins = 5}});
  Press("Move");
  Press("Move");
  RespondUntil(LINK_DEVICE_LOGIN_MSG);
  server.Respond();
  RespondUntil(SYNC_FULL_MSG);
  server.Respond();
  Step(30);
  ASSERT_EQ(Front(), "LinkDeviceResultDialog");
  Step(30);
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
  Press("Button");
  Step(120);
  EXPECT_EQ(Manager().CurrentLevelNo, 31);
  EXPECT_EQ(Run.Data->User.OldUserId(), 7) << "the previous account must become a guest account";

  Open("SettingsDialog");
  Press("Rows/OtherGame");
  Step(60);
  ASSERT_EQ(Front(), "OtherGameDialog");
  Press("Logout");
  for (int i = 0; i < 300; ++i) {
    Step();
    if (!server.Requests().empty()) server.Respond();
  }
  EXPECT_EQ(Run.Data->User.UserId, 7);
  EXPECT_EQ(Run.Data->User.OldUserId(), 9) << "the other account must become a guest account";
  EXPECT_EQ(Front(), "");
}

TEST_F(AccountDialogs, ReportAFailureIfTheServerDeniesTheNewAccount) {
  support::FacebookServer facebook;
  NetworkHelper::Connected = true;
  server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{"ok 9 token", {}});
  wire::FacebookConnectResponseMessage reply{.newFBUser = 2};
  reply.user = wire::UserMetaData{.userId = 9, .token = "token", .fbId = "9001"};
  server.Reply(FB_CONNECT_MSG, reply);
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.levelProgress = {{12, 1, 1}},
                                             .inventory = wire::InventoryMetaData{.coins = 5}});
  for (const bool isFacebook : {false, true}) {
    SCOPED_TRACE(isFacebook);
    const engine::Ref map(Manager());
    if (isFacebook) {
      LoginUtils::StartLogin("settings", FacebookDialogRequest::LoginInOk);
    } else {
      Open("LinkDeviceEnterPinDialog");
      Write("Code", "435433");
      Press("Move");
    }
    bool hasSwitched = false;
    for (int i = 0; i < 60 * 20; ++i) {
      Step();
      if (server.Requests().empty()) continue;
      using enum wire::ResultCodes;
      const bool isOther = Run.Data->User.UserId == 9;
      hasSwitched |= isOther;
      server.Respond({.resultCode = isOther ? RESULT_NO_SUCH_USER : RESULT_SUCCESS});
    }
    EXPECT_TRUE(hasSwitched);
    EXPECT_EQ(Run.Data->User.UserId, 7);
    if (isFacebook) {
      ASSERT_EQ(Front(), "FacebookConnectFailedDialog");
      const auto& failed = dynamic_cast<FacebookNotConnectedDialog&>(*Run.Dialogs.GetActiveDialog());
      EXPECT_EQ(failed.Referrer, "settings");
    } else {
      ASSERT_EQ(Front(), "LinkDeviceResultDialog");
      EXPECT_EQ(Text("Message"), engine::Term("Dialog_LinkDeviceResultDialog_FailedMessage"));
      Press("Button");
      Step(300);
    }
    EXPECT_FALSE(map) << "the map must be reloaded, as its events are gone";
  }
}

// Before a login, a logout or a move to another phone, the game synchronises the current account. This can
// change the player's level. If the next step then fails, the map must show the new level.
TEST_F(AccountDialogs, ShowTheLevelThatArrivedBeforeAFailure) {
  support::FacebookServer facebook;
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  NetworkHelper::Connected = true;
  for (const auto command : {LINK_DEVICE_LOGIN_MSG, FB_CONNECT_MSG, SYNC_INVENTORY_MSG})
    server.Refuse(command, wire::ResultCodes::RESULT_FAIL_GENERIC);
  int level = 20;
  for (const std::string result :
       {"LinkDeviceResultDialog", "FacebookConnectFailedDialog", "FacebookLogoutFailedDialog", ""}) {
    SCOPED_TRACE(result);
    server.Reply(SYNC_FULL_MSG,
                 wire::SyncFullResponseMessage{.levelProgress = {{++level, 1, 1}},
                                               .inventory = wire::InventoryMetaData{.coins = 5}});
    Run.Data->User.MarkProgressMissing();
    if (result == "FacebookConnectFailedDialog") {
      LoginUtils::StartLogin("settings", FacebookDialogRequest::LoginInOk);
    } else if (result != "LinkDeviceResultDialog") {
      Run.Data->User.FacebookId = result.empty() ? "" : "9001";
      Run.Data->Inventory.AddItemAmount(InventoryItemType::Coins, 100, true);  // the server rejects them
      LoginUtils::StartLogout();
    } else {
      Open("LinkDeviceEnterPinDialog");
      Write("Code", "435433");
      Press("Move");
    }
    int messageFrames = 0;
    for (int i = 0; i < 60 * 13; ++i) {
      Step();
      if (!server.Requests().empty()) server.Respond();
      messageFrames += TextAt("Toast/Message/Text") == engine::Term("Error_TryAgain");
    }
    EXPECT_EQ(messageFrames > 60, result.empty()) << "guests are told by a short message";
    EXPECT_EQ(Front(), result);
    Run.Dialogs.CloseCurrentDialog();
    Step(300);
    EXPECT_EQ(Manager().CurrentLevelNo, level + 1);
    EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
  }
}

// An earlier synchronisation can end while the player waits for the result of a request. The map then has to
// be reloaded, but the player must still see the result.
TEST_F(AccountDialogs, ShowTheResultEvenIfTheMapHasToBeReloaded) {
  support::FacebookServer facebook;
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  NetworkHelper::Connected = true;
  server.Reply(LINK_DEVICE_GENERATE_TICKET_MSG, wire::LinkDeviceGenerateTicketResponseMessage{"435433", {}});
  server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{"ok 9 token", {}});
  wire::FacebookConnectResponseMessage reply;
  reply.user = wire::UserMetaData{.userId = 9, .token = "token", .fbId = "9001"};
  server.Reply(FB_CONNECT_MSG, reply);
  server.Reply(SYNC_FULL_MSG,
               wire::SyncFullResponseMessage{.levelProgress = {{12, 1, 1}},
                                             .inventory = wire::InventoryMetaData{.coins = 5}});
  const auto move = [this] {
    Open("LinkDeviceEnterPinDialog");
    Write("Code", "435433");
    Press("Move");
  };
  const auto logIn = [] { LoginUtils::StartLogin("settings", FacebookDialogRequest::LoginInOk); };
  const struct {
    std::function<void()> Begin;
    bool Succeeds;
    std::string Result;
  } cases[] = {{[this] {
                  Open("LinkDeviceDialog");
                  Press("Old");
                },
                true, "LinkDeviceShowPinDialog"},
               {move, false, "LinkDeviceResultDialog"},
               {move, true, "LinkDeviceResultDialog"},
               {logIn, false, "FacebookConnectFailedDialog"},
               {logIn, true, "FacebookConnectedDialog"}};
  for (const auto& [begin, succeeds, result] : cases) {
    SCOPED_TRACE(result + (succeeds ? " after a success" : " after a failure"));
    const engine::Ref map(Manager());
    for (const auto command : {LINK_DEVICE_LOGIN_MSG, FB_CONNECT_MSG})
      server.Refuse(command,
                    succeeds ? wire::ResultCodes::RESULT_SUCCESS : wire::ResultCodes::RESULT_FAIL_GENERIC);
    begin();
    GameReloader::ReloadMap();
    for (int i = 0; i < 300; ++i) {
      Step();
      if (!server.Requests().empty()) server.Respond();
    }
    EXPECT_EQ(Front(), result);
    Run.Dialogs.CloseCurrentDialog();
    Step(300);
    EXPECT_FALSE(map);
    EXPECT_EQ(Front(), "");
  }
}

TEST_F(AccountDialogs, FailImmediatelyWithoutAServer) {
  SetAddress("GameServer", "");
  Open("LinkDeviceDialog");
  Press("Old");
  Step(30);
  EXPECT_EQ(Front(), "LinkDeviceResultDialog");
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
}

TEST_F(AccountDialogs, KeepASupportMessageThatCouldNotBeSent) {
  Open("SupportTicketDialog");
  Write("Email", "zoe@");
  Press("NoSend");
  EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(), "Please check your e-mail address.");
  Write("Email", "zoe@example.com ");
  EXPECT_FALSE(Part("Send").Active());
  Press("Message");
  engine::Keyboard::Instance().Compose("Help!", 0);
  Step();
  EXPECT_TRUE(Part("Send").Active()) << "text that is still being composed counts";
  Tap(engine::Vec2(0, Run.Dialogs.GetActiveDialog()->DialogBounds.Max.y + 0.3f));
  EXPECT_EQ(Front(), "SupportTicketDialog") << "the tap must only close the keyboard";
  for (const bool arrives : {false, true}) {
    Press("Send");
    RespondUntil(SEND_TICKET_MSG);
    EXPECT_EQ(server.Requests().front().Request.Url, "https://game.example/lcommand");
    const auto ticket = server.Body<wire::SendTicketMessage>();
    EXPECT_EQ(ticket.body, "Help!");
    EXPECT_EQ(ticket.email, "zoe@example.com");
    EXPECT_FALSE(ticket.logFile) << "there is no log file, as logging is off";
    if (arrives)
      server.Respond();
    else
      server.Respond({.Result = engine::HttpResult::TimedOut, .RequestSent = true});
    Step(30);
    EXPECT_EQ(Front(), arrives ? "SupportSuccessDialog" : "SupportFailedDialog");
    Press("Button");
    Step(30);
  }
  EXPECT_EQ(Front(), "");
}

TEST_F(AccountDialogs, AttachTheLogToASupportMessage) {
  const engine::MemoryFiles files;
  LogManager::Enabled = true;
  Open("SupportTicketDialog");
  while (!Part("Note").Active()) Step();  // the log is zipped on another thread
  Write("Email", "zoe@example.com");
  Write("Message", "Help!");
  Press("Send");
  RespondUntil(SEND_TICKET_MSG);
  LogManager::Quit();
  const auto log = files.Read(files.DataFolder() / "lumo.zip");
  ASSERT_TRUE(log);
  EXPECT_EQ(server.Body<wire::SendTicketMessage>().logFile, log);
}

TEST_F(AccountDialogs, IncludeTheChatMessageInAReport) {
  Open("SupportTicketDialog");
  ChatMessage message;
  message.Id = "m1";
  message.FromId = 12;
  message.Message = "{0} <b>rude</b>\nReported Id:13";
  Run.Data->User.UpdateUserTeam(5'000'000'000, "Crew", 3);
  Run.Dialogs.GetActiveDialog()->Host().Get<SupportDialog>()->SetChatMessage(message);
  Write("Email", "zoe@example.com");
  Write("Message", std::string(3000, 'x'));
  Press("Send");
  RespondUntil(SEND_TICKET_MSG);
  const auto ticket = server.Body<wire::SendTicketMessage>();
  const std::string& body = ticket.body;
  EXPECT_EQ(ticket.team_id, 5'000'000'000);
  EXPECT_NE(body.find("Message Id:m1\nMessage:{0} <b>rude</b> Reported Id:13\nReported Id:12\n"), body.npos);
  EXPECT_NE(body.find("User Message: " + std::string(2048, 'x') + "\n"), body.npos);
  server.Respond();
  EXPECT_FALSE(SocialHelper::Instance()->Reports.CanSendReportMessage("m1"));
}

}  // namespace
}  // namespace game
