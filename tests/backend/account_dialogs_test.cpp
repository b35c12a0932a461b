// Dialogs that send requests to the game server.
#include <gtest/gtest.h>

#include <functional>

#include "backend/game_reloader.h"
#include "backend/link_device_dialogs.h"
#include "backend/network_helper.h"
#include "backend/support_commands.h"
#include "backend/support_dialog.h"
#include "engine/clock.h"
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

// The player has a guest account. The server also has another account, to which the game switches with a code
// from another phone or by logging in to Facebook.
struct AccountDialogs : testing::Test, MapFixture {
  static constexpr int64_t GuestAccount = 7, OtherAccount = 9;
  static constexpr const char* Code = "435433";

  using MapFixture::Run;
  support::FakeGameServer server;
  support::FacebookServer facebook;
  bool HasDeletedOtherAccount = false;
  int RejectedRequests = 0;

  AccountDialogs() : MapFixture({.LevelsWon = 12}) {
    Run.Data->User.UserId = GuestAccount;
    NetworkHelper::Connected = true;
    engine::Template::Find("Shell/LoadingScreen")->Instantiate();
    engine::Node::Make("SceneManager").Add<TessarySceneManager>();  // hides the loading screen
    StepUntilSettled();
    server.Reply(LINK_DEVICE_GENERATE_TICKET_MSG, wire::LinkDeviceGenerateTicketResponseMessage{Code, {}});
    server.Reply(LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginResponseMessage{"ok 9 token", {}});
    server.Reply(FB_CONNECT_MSG,
                 wire::FacebookConnectResponseMessage{
                     .user = wire::UserMetaData{.userId = OtherAccount, .token = "token", .fbId = "9001"}});
    SetServerLevel(12);
  }
  // Sets the highest level that the player has won according to the server, with any account.
  void SetServerLevel(int level) {
    server.Reply(SYNC_FULL_MSG,
                 wire::SyncFullResponseMessage{.levelProgress = {{.levelNo = level}},
                                               .inventory = wire::InventoryMetaData{.coins = 5}});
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
  void EnterCode() {
    Open("LinkDeviceEnterPinDialog");
    Write("Code", Code);
    Press("Move");
  }
  static void LogIn() { LoginUtils::StartLogin("settings", FacebookDialogRequest::LoginInOk); }

  // Responds to all requests until the condition is true. Returns false if that takes more than 20 seconds.
  bool RespondUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 20 * 60 && !condition(); ++i) {
      if (server.Requests().empty()) {
        Step();
        continue;
      }
      const bool isRejected = HasDeletedOtherAccount && Run.Data->User.UserId == OtherAccount;
      RejectedRequests += isRejected;
      if (isRejected)
        server.Respond({.resultCode = wire::ResultCodes::RESULT_NO_SUCH_USER});
      else
        server.Respond();
    }
    return condition();
  }
  // Responds to all requests until the game sends this command, to which the test responds itself.
  void RespondUntil(wire::MessageTypes command) {
    ASSERT_TRUE(RespondUntil(
        [&] { return !server.Requests().empty() && server.NextCommands() == std::vector{command}; }));
  }
  void WaitForDialog(std::string_view name) {
    ASSERT_TRUE(RespondUntil([&] { return Front() == name; })) << name << ", not " << Front();
    Step(30);  // until it has opened
  }
  // Waits until the map has been loaded again. `old`: the map before.
  void WaitForNewMap(const engine::Ref<MapManager>& old) {
    ASSERT_TRUE(RespondUntil([&] {
      const MapManager* map = MapManager::Instance();
      return !old && map && map->IsMapReady() && !TessarySceneManager::IsInLoading() &&
             !LoadingScreenDisplayer::IsLoadingBeingDiplayed();
    }));
  }
};

TEST_F(AccountDialogs, ShowACodeForTheNewPhone) {
  Open("LinkDeviceDialog");
  Press("Old");
  WaitForDialog("LinkDeviceShowPinDialog");
  EXPECT_EQ(Text("Code"), Code);
  EXPECT_NE(Text("Time/Left"), "00:00");
}

TEST_F(AccountDialogs, MoveTheGameToTheNewPhoneAndBack) {
  SetServerLevel(30);
  Open("LinkDeviceDialog");
  Press("New");
  WaitForDialog("LinkDeviceEnterPinDialog");
  EXPECT_NE(Text("Message").find(std::to_string(Manager().CurrentLevelNo)), std::string::npos)
      << "the level that will be replaced must be shown";
  Write("Code", Code + std::string(" "));  // some keyboards append a space
  Press("Move");
  Press("Move");  // players may tap twice
  RespondUntil(LINK_DEVICE_LOGIN_MSG);
  EXPECT_EQ(server.Body<wire::LinkDeviceLoginMessage>().linkTicket, Code);
  WaitForDialog("LinkDeviceResultDialog");
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
  engine::Ref map(Manager());
  Press("Button");
  WaitForNewMap(map);
  EXPECT_EQ(Manager().CurrentLevelNo, 31);
  EXPECT_EQ(Run.Data->User.UserId, OtherAccount);
  EXPECT_EQ(Run.Data->User.OldUserId(), GuestAccount) << "the player must be able to return to it";

  Open("SettingsDialog");
  Press("Rows/OtherGame");
  WaitForDialog("OtherGameDialog");
  map = Manager();
  Press("Logout");
  WaitForNewMap(map);
  EXPECT_EQ(Run.Data->User.UserId, GuestAccount);
  EXPECT_EQ(Run.Data->User.OldUserId(), OtherAccount) << "the other account must become a guest account";
  EXPECT_EQ(Front(), "");
}

TEST_F(AccountDialogs, ReportAFailureIfTheServerDeniesTheNewAccount) {
  HasDeletedOtherAccount = true;
  for (const bool isFacebook : {false, true}) {
    SCOPED_TRACE(isFacebook ? "Facebook" : "code");
    const engine::Ref map(Manager());
    RejectedRequests = 0;
    if (isFacebook)
      LogIn();
    else
      EnterCode();
    WaitForDialog(isFacebook ? "FacebookConnectFailedDialog" : "LinkDeviceResultDialog");
    EXPECT_GT(RejectedRequests, 0) << "the game must have tried the other account";
    EXPECT_EQ(Run.Data->User.UserId, GuestAccount);
    if (isFacebook) {
      const auto& failed = dynamic_cast<FacebookNotConnectedDialog&>(*Run.Dialogs.GetActiveDialog());
      EXPECT_EQ(failed.Referrer, "settings");
    } else {
      EXPECT_EQ(Text("Message"), engine::Term("Dialog_LinkDeviceResultDialog_FailedMessage"));
      Press("Button");
    }
    WaitForNewMap(map);  // the events of the old one are gone
  }
}

// Before a login, a logout or a move to another phone, the game synchronises the current account. This can
// change the player's level. If the next step then fails, the map must show the new level.
TEST_F(AccountDialogs, ShowTheLevelThatArrivedBeforeAFailure) {
  for (const auto command : {LINK_DEVICE_LOGIN_MSG, FB_CONNECT_MSG, SYNC_INVENTORY_MSG})
    server.Refuse(command, wire::ResultCodes::RESULT_FAIL_GENERIC);
  const auto logOut = [this](const std::string& facebookId) {
    Run.Data->User.FacebookId = facebookId;
    Run.Data->Inventory.AddItemAmount(InventoryItemType::Coins, 100, true);  // the server rejects them
    LoginUtils::StartLogout();
  };
  const struct {
    const char* Name;
    std::function<void()> Begin;
    std::string Dialog;  // if empty, a short message reports the failure
  } cases[] = {{"code", [this] { EnterCode(); }, "LinkDeviceResultDialog"},
               {"login", LogIn, "FacebookConnectFailedDialog"},
               {"logout from Facebook", [&] { logOut("9001"); }, "FacebookLogoutFailedDialog"},
               {"logout from a guest account", [&] { logOut(""); }, ""}};
  const auto isMessageShown = [] {
    const ToastManager* toasts = ToastManager::Instance();
    return toasts && toasts->ErrorMessage->Host().Active() &&
           toasts->ErrorMessage->TextItSelf->Text() == engine::Term("Error_TryAgain");
  };
  int level = 20;
  for (const auto& [name, begin, dialog] : cases) {
    SCOPED_TRACE(name);
    const engine::Ref map(Manager());
    SetServerLevel(++level);
    Run.Data->User.MarkProgressMissing();
    begin();
    const bool hasDialog = !dialog.empty();
    ASSERT_TRUE(RespondUntil([&] { return hasDialog ? Front() == dialog : isMessageShown(); }));
    Step(60);  // the player must have time to read
    EXPECT_EQ(Front(), dialog);
    EXPECT_EQ(isMessageShown(), !hasDialog);
    Run.Dialogs.CloseCurrentDialog();
    WaitForNewMap(map);
    EXPECT_EQ(Manager().CurrentLevelNo, level + 1);
  }
}

// An earlier synchronisation can end while the player waits for the result of a request. The map then has to
// be reloaded, but the player must still see the result.
TEST_F(AccountDialogs, ShowTheResultEvenIfTheMapHasToBeReloaded) {
  const auto requestCode = [this] {
    Open("LinkDeviceDialog");
    Press("Old");
  };
  const auto enterCode = [this] { EnterCode(); };
  const struct {
    std::function<void()> Begin;
    bool Succeeds;
    std::string Result;
  } cases[] = {{requestCode, true, "LinkDeviceShowPinDialog"},
               {enterCode, false, "LinkDeviceResultDialog"},
               {enterCode, true, "LinkDeviceResultDialog"},
               {LogIn, false, "FacebookConnectFailedDialog"},
               {LogIn, true, "FacebookConnectedDialog"}};
  for (const auto& [begin, succeeds, result] : cases) {
    SCOPED_TRACE(result + (succeeds ? " after a success" : " after a failure"));
    const engine::Ref map(Manager());
    for (const auto command : {LINK_DEVICE_LOGIN_MSG, FB_CONNECT_MSG})
      server.Refuse(command,
                    succeeds ? wire::ResultCodes::RESULT_SUCCESS : wire::ResultCodes::RESULT_FAIL_GENERIC);
    begin();
    GameReloader::ReloadMap();
    WaitForDialog(result);
    Step(2 * 60);
    EXPECT_EQ(Front(), result) << "the map must not be reloaded while the result is shown";
    Run.Dialogs.CloseCurrentDialog();
    WaitForNewMap(map);
    EXPECT_EQ(Front(), "");
  }
}

TEST_F(AccountDialogs, FailImmediatelyWithoutAServer) {
  SetAddress("GameServer", "");
  Open("LinkDeviceDialog");
  Press("Old");
  Step(30);  // half a second, without waiting for a response
  EXPECT_EQ(Front(), "LinkDeviceResultDialog");
  EXPECT_FALSE(LoadingScreenDisplayer::IsLoadingBeingDiplayed());
}

TEST_F(AccountDialogs, SendASupportMessageOnlyIfItIsComplete) {
  Open("SupportTicketDialog");
  Write("Email", "zoe@");
  Press("NoSend");
  EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(), engine::Term("Error_InvalidEmail"));
  Write("Email", "zoe@example.com");
  EXPECT_FALSE(Part("Send").Active()) << "the message is still missing";
  Press("Message");
  engine::Keyboard::Instance().Compose("Help!", 0);
  Step();
  EXPECT_TRUE(Part("Send").Active()) << "text that is still being composed counts";
  Tap(engine::Vec2(0, Run.Dialogs.GetActiveDialog()->DialogBounds.Max.y + 0.3f));
  EXPECT_EQ(Front(), "SupportTicketDialog") << "the tap must only close the keyboard";
  Press("Send");
  RespondUntil(SEND_TICKET_MSG);
  EXPECT_EQ(server.Body<wire::SendTicketMessage>().body, "Help!");
}

TEST_F(AccountDialogs, KeepASupportMessageThatCouldNotBeSent) {
  Open("SupportTicketDialog");
  Write("Email", "zoe@example.com ");
  Write("Message", "Help!");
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
    WaitForDialog(arrives ? "SupportSuccessDialog" : "SupportFailedDialog");
    Press("Button");
    WaitForDialog(arrives ? "" : "SupportTicketDialog");
  }
}

TEST_F(AccountDialogs, AttachTheLogToASupportMessage) {
  const engine::MemoryFiles files;
  LogManager::Enabled = true;
  Open("SupportTicketDialog");
  // The log is zipped on another thread.
  const engine::Clock& clock = engine::Clock::Current();
  for (const double begin = clock.SecondsSinceStart();
       !Part("Note").Active() && clock.SecondsSinceStart() < begin + 10;)
    Step();
  ASSERT_TRUE(Part("Note").Active()) << "the dialog must say that the log is attached";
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
  constexpr int64_t team = 5'000'000'000;
  Run.Data->User.UpdateUserTeam(team, "Crew", 3);
  Run.Dialogs.GetActiveDialog()->Host().Get<SupportDialog>()->SetChatMessage(message);
  Write("Email", "zoe@example.com");
  constexpr size_t maxLength = SupportCommand::MaxMessageLength;
  Write("Message", std::string(maxLength + 1, 'x'));
  Press("Send");
  RespondUntil(SEND_TICKET_MSG);
  const auto ticket = server.Body<wire::SendTicketMessage>();
  const std::string& body = ticket.body;
  EXPECT_EQ(ticket.team_id, team);
  EXPECT_NE(body.find("Message Id:m1\nMessage:{0} <b>rude</b> Reported Id:13\nReported Id:12\n"), body.npos);
  EXPECT_NE(body.find("User Message: " + std::string(maxLength, 'x') + "\n"), body.npos);
  server.Respond();
  EXPECT_FALSE(SocialHelper::Instance()->Reports.CanSendReportMessage("m1"));
}

}  // namespace
}  // namespace game
