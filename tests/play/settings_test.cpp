// The bar below the board, and its settings menu.
#include <gtest/gtest.h>

#include "board/level.h"
#include "data/user_settings.h"
#include "engine/camera.h"
#include "engine/mesh.h"
#include "engine/node.h"
#include "engine/touch.h"
#include "play/black_panel.h"
#include "play/settings_panel.h"
#include "shell/camera_helper.h"
#include "support/board_fixture.h"
#include "ui/sprite_button.h"

namespace game {
namespace {

struct SettingsTest : testing::Test {
  void Click(const engine::Node& button) {
    const engine::Vec2 position = CameraHelper->CurrentCamera->ToScreen(engine::Vec2(button.WorldPosition()));
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended})
      engine::Input::Instance().ReportTouch(0, phase, position);
    Bench.Step(2);
  }
  void ClickSettings() { Click(Panel.SettingButton->Host()); }

  BoardFixture Bench{{.Board = "y y r\nr r r\nb b b"}};
  SettingsPanel& Panel = *SettingsPanel::Instance();
};

TEST_F(SettingsTest, OpenOverTheBoardAndCanBeSwitched) {
  ClickSettings();
  Bench.Step(40);
  EXPECT_TRUE(Panel.Showing);
  EXPECT_NEAR(Panel.SettingsButton1->WorldPosition().x, Panel.SettingButton->Host().WorldPosition().x,
              0.001f);
  EXPECT_NE(Bench.ActiveHolds(), "");

  const bool sounds = UserSettings::Instance()->IsFxEnabled();
  Click(*Panel.SettingsButton3);
  EXPECT_NE(UserSettings::Instance()->IsFxEnabled(), sounds);
  EXPECT_EQ(Panel.DisabledImageSound->ActiveSelf(), sounds);
  const int moves = Bench.MovesLeft();
  Bench.Tap(0, 0);
  EXPECT_EQ(Bench.MovesLeft(), moves) << "the open menu must cover the board";

  // A click while the settings menu is closing opens it again immediately, and the next click closes it.
  ClickSettings();
  ClickSettings();
  EXPECT_TRUE(Panel.Showing);
  ClickSettings();
  EXPECT_FALSE(Panel.Showing);
  EXPECT_EQ(Bench.ActiveHolds(), "");
  Bench.Tap(0, 0);
  EXPECT_EQ(Bench.MovesLeft(), moves - 1) << "the first tap after closing must count";
  Bench.Step(40);
  EXPECT_FALSE(Panel.SettingsButtonsHolder->Active());
}

TEST_F(SettingsTest, CloseAndStayClosedWhileTheBarIsDisabled) {
  ClickSettings();
  Panel.DisableBottomPanel();
  EXPECT_FALSE(Panel.Showing);
  ClickSettings();
  EXPECT_FALSE(Panel.Showing);
  Panel.EnableBottomPanel();
  ClickSettings();
  EXPECT_TRUE(Panel.Showing);
}

// The quit button can still be clicked for a moment after the settings menu has started to close.
TEST_F(SettingsTest, CanBeHiddenWhileTheyAreClosing) {
  int reports = 0;
  SettingsPanel::FxChanged.Subscribe(Panel, [&](bool) { ++reports; });
  Panel.SettingsClicked();
  Panel.SoundButtonClicked();
  Bench.Step(40);
  Panel.SettingsClicked();
  Panel.Hide();
  EXPECT_EQ(reports, 1);
  EXPECT_FALSE(BlackPanel::Instance()->CurrentBlackwindow->IsLive()) << "the dialog darkens the board itself";
}

}  // namespace
}  // namespace game
