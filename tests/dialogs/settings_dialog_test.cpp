// The settings dialog of the map: its switches, and the buttons for the player's name, support and Facebook.
#include "dialogs/settings_dialog.h"

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "data/inventory_item_type.h"
#include "engine/http.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "support/dialog_driver.h"
#include "support/dialog_scene.h"
#include "support/facebook_server.h"
#include "ui/fading_and_floating_text.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

struct SettingsDialogTest : testing::Test, DialogDriver {
  SettingsDialogTest() { support::OpenDialogScene(); }
  void Open() {
    Run.Dialogs.ShowDialog("SettingsDialog");
    Step(30);
  }
  static std::string ToastText() { return ToastManager::Instance()->ErrorMessage->TextItSelf->Text(); }

  const engine::MemoryFiles Files;
  engine::FakeHttp Network;
  engine::Loop Loop;
  GameRun Run;
};

TEST_F(SettingsDialogTest, StoresSwitches) {
  UserSettings& settings = Run.Data->Settings;
  settings.SetMusicEnabled(true);
  Run.Dialogs.ShowDialog("SettingsDialog");
  Press("Music");  // works before the opening animation has ended
  EXPECT_FALSE(settings.IsMusicEnabled());
  EXPECT_TRUE(Part("Music/Off").ActiveSelf());
  Press("Chat");
  EXPECT_FALSE(settings.IsChatEnabled());
  Press("Chat");
  EXPECT_TRUE(settings.IsChatEnabled());
}

TEST_F(SettingsDialogTest, SaysWhyTheNameCannotBeChanged) {
  Open();
  EXPECT_TRUE(Part("Rows/Player/NoChangeName").ActiveSelf()) << "the player has no name yet";
  Press("Rows/Player/NoChangeName");
  EXPECT_EQ(ToastText(), engine::Term("ChangeNameNoName"));
  Run.Data->User.UpdateNickName("Robin");
  Run.Data->Inventory.SetUserType(UserType::USER_TYPE_NAME_CHANGED, false);
  Press("Rows/Player/NoChangeName");
  EXPECT_EQ(ToastText(), engine::Term("ChangeNameUsed"));
}

TEST_F(SettingsDialogTest, SaysThatSupportIsComingSoon) {
  Open();
  Press("Rows/Player/Support");
  EXPECT_EQ(ToastText(), engine::Term("ComingSoon"));
}

TEST_F(SettingsDialogTest, ShowsFacebookOnlyIfItIsAvailable) {
  Open();
  for (const char* button : {"Connect", "Logout", "Invite"})
    EXPECT_FALSE(Part("Rows/Facebook").Find(button)->Active()) << button;

  Run.Dialogs.CloseCurrentDialog();
  const support::FacebookServer facebook;
  Open();
  Network.IsOffline = true;
  Press("Rows/Facebook/Invite");
  WaitForDialog("NoConnectionDialog");
}

}  // namespace
}  // namespace game
