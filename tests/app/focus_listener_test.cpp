// Data that must survive when the game goes to the background, is killed or starts again.
#include <gtest/gtest.h>

#include "app/focus_listener.h"
#include "app/start_scene_controller.h"
#include "data/game_play_crash.h"
#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "data/preference_keys.h"
#include "data/running_time.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "events/general_event_manager.h"
#include "shell/focus.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

class FocusListenerTest : public testing::Test {
 protected:
  FocusListenerTest() { FocusListener::Init(); }

  engine::MemoryFiles files;
  engine::FakeClock clock;
  PlayerData data;
  GeneralEventManager events;
  engine::Loop loop;
};

TEST_F(FocusListenerTest, ReturnsALifeOnlyAfterACrashInTheForeground) {
  constexpr int lives = 2;
  data.Inventory.SetItemAmount(InventoryItemType::Life, lives, true, false);
  FocusListener::RestoreGamePlayCrash();
  EXPECT_EQ(data.Lives.GetNumberOfLives(), lives);

  SetGamePlayCrash();
  loop.Pause(true);
  EXPECT_FALSE(HasGamePlayCrash()) << "the system may end a game in the background";
  loop.Pause(false);
  EXPECT_TRUE(HasGamePlayCrash());
  FocusListener::RestoreGamePlayCrash();
  EXPECT_EQ(data.Lives.GetNumberOfLives(), lives + 1);
  EXPECT_FALSE(HasGamePlayCrash());

  loop.Pause(true);
  loop.Pause(false);
  EXPECT_FALSE(HasGamePlayCrash()) << "no level is in progress";
  EXPECT_EQ(*FocusCounter, 4) << "pending requests notice by this number that the game was paused";

  SetGamePlayCrash();
  loop.Quit();
  EXPECT_FALSE(HasGamePlayCrash());

  engine::Preferences::Current().SetInt("GamePlayCrash", 1);  // as stored by an older version
  for (int start = 0; start < 2; ++start) FocusListener::RestoreGamePlayCrash();
  EXPECT_EQ(data.Lives.GetNumberOfLives(), lives + 2) << "only the first start may return a life";
}

TEST_F(FocusListenerTest, CountsTheRunningTimeAcrossRuns) {
  clock.Advance(100);
  RunningTime::MarkTime();
  clock.Advance(50);
  loop.Pause(true);
  EXPECT_FLOAT_EQ(engine::Preferences::Current().GetFloat(PreferenceKeys::REAL_TIME_SINCE_MARK), 50);
  engine::ResetPerRun();  // another run, 150 seconds after the program started
  EXPECT_NEAR(RunningTime::RealtimeSinceMark(), 200, 0.01);
}

TEST_F(FocusListenerTest, FindsTheFirstStartOfEachDay) {
  const auto days = [] { return engine::Preferences::Current().GetInt("ContinuousOpenGameDays"); };
  clock.SetUtcSeconds(1577836800 + 31 * 86400 - 3600);  // the 31st of January, 23:00
  EXPECT_TRUE(StartSceneController::IsFirstOpenGameToday());
  clock.Advance(60);
  EXPECT_FALSE(StartSceneController::IsFirstOpenGameToday());
  clock.Advance(2 * 3600);
  EXPECT_TRUE(StartSceneController::IsFirstOpenGameToday()) << "a new month is a new day";
  EXPECT_EQ(days(), 2);
  engine::Preferences::Current().SetString("OpenGameTime", "31.01.2020 23:00");  // unreadable
  EXPECT_TRUE(StartSceneController::IsFirstOpenGameToday());
  EXPECT_EQ(days(), 2) << "this day was already counted";
}

}  // namespace
}  // namespace game
