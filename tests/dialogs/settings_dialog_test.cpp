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

TEST(SettingsDialog, StoresSwitchesAndReactsToButtons) {
  const engine::MemoryFiles files;
  engine::FakeHttp network;
  engine::Loop loop;
  GameRun run;
  const DialogDriver driver;
  support::OpenDialogScene();
  const auto toastText = [] { return ToastManager::Instance()->ErrorMessage->TextItSelf->Text(); };
  UserSettings& settings = run.Data->Settings;
  settings.SetMusicEnabled(true);
  run.Dialogs.ShowDialog("SettingsDialog");
  driver.Press("Music");  // works before the opening animation has ended
  EXPECT_FALSE(settings.IsMusicEnabled());
  EXPECT_TRUE(driver.Part("Music/Off").ActiveSelf());
  driver.Press("Chat");
  EXPECT_FALSE(settings.IsChatEnabled());
  driver.Press("Chat");
  EXPECT_TRUE(settings.IsChatEnabled());

  EXPECT_TRUE(driver.Part("Rows/Player/NoChangeName").ActiveSelf()) << "the player has no name yet";
  driver.Press("Rows/Player/NoChangeName");
  EXPECT_EQ(toastText(), engine::Term("ChangeNameNoName"));
  run.Data->User.UpdateNickName("Robin");
  run.Data->Inventory.SetUserType(UserType::USER_TYPE_NAME_CHANGED, false);
  driver.Press("Rows/Player/NoChangeName");
  EXPECT_EQ(toastText(), engine::Term("ChangeNameUsed"));
  driver.Press("Rows/Player/Support");
  EXPECT_EQ(toastText(), engine::Term("ComingSoon"));
  for (const char* button : {"Connect", "Logout", "Invite"})
    EXPECT_FALSE(driver.Part("Rows/Facebook").Find(button)->Active()) << "Facebook isn't available";

  run.Dialogs.CloseCurrentDialog();
  const support::FacebookServer facebook;
  run.Dialogs.ShowDialog("SettingsDialog");
  driver.Step(30);
  network.IsOffline = true;
  driver.Press("Rows/Facebook/Invite");
  driver.Step(30);
  EXPECT_EQ(driver.Front(), "NoConnectionDialog");
}

}  // namespace
}  // namespace game
