// What the map shows when it opens, and how the player continues from there.
#include <gtest/gtest.h>

#include "backend/network_helper.h"
#include "data/fast_properties_helper.h"
#include "data/keys.h"
#include "data/reset_manager.h"
#include "data/server_info_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "map/social_tutorial_animation.h"
#include "play/map_tutorial.h"
#include "play/tutorial_manager.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "social/friends/login_utils.h"
#include "store/tessary_billing_helper.h"
#include "support/map_fixture.h"

namespace game {
namespace {

constexpr int OpeningSteps = 30;  // steps after which a dialog has opened

class MapStepsTest : public testing::Test {
 protected:
  MapStepsTest() { NetworkHelper::Connected = false; }
  ~MapStepsTest() override { engine::ResetPerRun(); }

  // Closes all dialogs that open before the map has settled, and returns their names.
  static std::string CloseAllDialogs(MapFixture& map) {
    std::string shown;
    for (int i = 0; i < 1200 && map.Chain().AnimationFlowInProgress; ++i) {
      map.Step();
      if (map.Front().empty()) continue;
      shown += map.Front() + " ";
      map.Step(OpeningSteps);
      EXPECT_TRUE(map.CanTap());
      map.Run.Dialogs.CloseCurrentDialog();
    }
    EXPECT_FALSE(map.Chain().AnimationFlowInProgress) << shown;
    EXPECT_TRUE(map.CanTap());
    return shown;
  }
  // Steps until an arrow points at something that can be tapped. Returns whether it does.
  static bool WaitForArrow(MapFixture& map) {
    return map.StepUntil([&] {
      const auto* tutorial = map.Loop.FindFirst<MapTutorial>();
      return tutorial && tutorial->UpArrow->Active() && map.CanTap();
    });
  }
};

TEST_F(MapStepsTest, DialogsOpenWhenTheyAreDue) {
  const auto canRate = [] {
    NetworkHelper::Connected = true;
    SetAddress("Store", "https://example.com");
  };
  const struct {
    const char* Description;
    MapFixture::Setup Map;
    std::function<void()> Prepare;
    const char* Shown;
  } cases[] = {
      {"nothing", {.LevelsWon = 4}, [] {}, ""},
      {"the last win brought a booster",
       {.LevelsWon = 12, .Stars = 3, .StarsJustWon = 3},
       [] {},
       "BoosterUnlockedDialog "},
      {"the last win was that of another account",
       {.LevelsWon = 12, .Stars = 3, .StarsJustWon = 3},
       [] { ResetManager::Instance()->AccountDataDeleted(7); },
       ""},
      {"after a win, a rating",
       {.LevelsWon = 26, .Stars = 3, .StarsJustWon = 3},
       canRate,
       "RateUsForCashOne "},
      {"on the first visit, a rating", {.LevelsWon = 26}, canRate, "RateUsForCashOne "},
      {"all levels are won", {.LevelsWon = 6}, [] { Constants::Config->MaxLevel = 6; }, "MoreLevelsDialog "},
      {"the server has more",
       {.LevelsWon = 6, .Stars = 3, .StarsJustWon = 3},
       [] {
         Constants::Config->MaxLevel = 6;
         ServerInfoDataHelper::Instance()->MaxLevel = 7;
       },
       "NewLevelsDialog "},
      {"a purchase has arrived",
       {.LevelsWon = 4},
       [] { TessaryBillingHelper::RetryAppliedWithoutAnyAction = true; },
       "PurchaseRetryCompletedDialog "},
  };
  for (const auto& [description, setup, prepare, shown] : cases) {
    SCOPED_TRACE(description);
    MapFixture map(setup);
    prepare();
    EXPECT_EQ(CloseAllDialogs(map), shown);
    map.Chain().OnAnimationCompleted = {};
    map.Chain().StartAnimationFlow();
    map.Step(31);  // the opening sequence starts after half a second
    EXPECT_FALSE(map.Chain().AnimationFlowInProgress) << "the dialog must not open a second time";
    EXPECT_TRUE(map.CanTap());
    engine::ResetPerRun();
    NetworkHelper::Connected = false;
  }
}

constexpr const char *LevelChest = "Pages/Map/Bottom/LevelChest", *StarChest = "Pages/Map/Bottom/StarChest",
                     *DailyBonusIcon = "Pages/Map/Top/DailyBonus";

// When the player has filled their first level chest or star chest, an arrow points at it, and nothing else
// can be tapped. The map continues after the player has tapped the chest.
TEST_F(MapStepsTest, TheFirstChestOfEachKindIsPointedOut) {
  // Marks the hammer as already shown. Otherwise, the map would show it before the chest.
  const auto knowsHammer = [](PlayerData& player) { player.Once.CompleteKey(KeyHammerUnlocked); };
  const struct {
    const char* Description;
    MapFixture::Setup Map;
    const char *Icon, *Dialog;
  } cases[] = {
      {"a level chest",
       {.LevelsWon = 9, .Stars = 3, .StarsJustWon = 3, .BeforeOpening = knowsHammer},
       LevelChest,
       "TavoChestDialog"},
      {"a star chest", {.LevelsWon = 7, .Stars = 21, .StarsJustWon = 3}, StarChest, "StarChestDialog"},
      {"a star chest that was full before", {.LevelsWon = 7, .Stars = 20}, StarChest, "StarChestDialog"},
  };
  for (const auto& [description, setup, icon, dialog] : cases) {
    SCOPED_TRACE(description);
    MapFixture map(setup);
    ASSERT_TRUE(WaitForArrow(map));
    EXPECT_TRUE(map.Chain().AnimationFlowInProgress);
    engine::Camera::SetWindowSize({768, 1024});
    map.Step(2);
    const engine::Node& arrow = *map.Loop.FindFirst<MapTutorial>(true)->ArrowContainer;
    EXPECT_NEAR(arrow.WorldPosition().x, map.At(icon).WorldPosition().x, 0.01f)
        << "the arrow must follow when the screen rotates";
    engine::Camera::SetWindowSize({1080, 1920});
    map.Step(2);
    map.Tap("BottomPanel/Shop");
    EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Map);
    EXPECT_EQ(map.Front(), "");
    map.Tap(icon);
    EXPECT_EQ(map.Front(), dialog);
    map.Step(OpeningSteps);
    EXPECT_FALSE(map.Loop.FindFirst<MapTutorial>(true));
    EXPECT_EQ(map.At(icon).Position().z, 0) << "the icon must be back in its place";
    map.Run.Dialogs.CloseCurrentDialog();
    map.Step(OpeningSteps);
    map.StepUntilSettled();
    EXPECT_TRUE(map.CanTap());
  }
}

TEST_F(MapStepsTest, TheFirstDailyBonusIsPointedOutOnceAndStaysUntilACardIsPicked) {
  MapFixture map({.LevelsWon = 25, .DailyBonus = true});
  ASSERT_TRUE(WaitForArrow(map));
  map.Tap(DailyBonusIcon);
  EXPECT_EQ(map.Front(), "DailyBonusDialog");
  map.Step(120);
  EXPECT_TRUE(map.Chain().AnimationFlowInProgress) << "the map must wait until the dialog closes";
  map.Run.Dialogs.CloseCurrentDialog();
  map.Step(OpeningSteps);
  EXPECT_FALSE(map.Chain().AnimationFlowInProgress);
  EXPECT_FALSE(MapTutorial::ShouldDisplayDailyBonusTutorial());
  EXPECT_TRUE(map.At(DailyBonusIcon).Active()) << "the bonus must stay until a card is picked";
  map.Run.Data->DailyBonus.InformDailyBonusAvailability(false);
  EXPECT_FALSE(map.At(DailyBonusIcon).Active());
}

TEST_F(MapStepsTest, TheResultOfALogoutIsShownWhenTheMapHasSettled) {
  MapFixture map({.LevelsWon = 4, .Stars = 2, .StarsJustWon = 2});
  LoginUtils::ShowWhenMapOpens({FacebookDialogRequest::LogoutFailed});
  map.StepUntilSettled();
  EXPECT_EQ(map.Front(), "FacebookLogoutFailedDialog");
  EXPECT_FALSE(LoginUtils::HasPendingResult());
}

// The test starts this tutorial itself, because the game currently doesn't.
TEST_F(MapStepsTest, TheSocialTutorialLeadsToTheTeams) {
  const struct {
    const char* Description;
    bool LocksToTeamPage, Connected, JoinsTeam, Completed;
  } cases[] = {{"to the page", false, false, false, true},
               {"until a team is joined", true, true, true, true},
               {"until the connection is lost", true, true, false, false}};
  for (const auto& [description, locksToTeamPage, connected, joins, completed] : cases) {
    SCOPED_TRACE(description);
    MapFixture map({.LevelsWon = 20});
    map.StepUntilSettled();
    map.Run.Data->Once.Remove(KeySocialTutorialCompleted);
    if (locksToTeamPage) SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAbSocialTutorial, "1");
    NetworkHelper::Connected = connected;
    int ended = 0;
    SocialTutorialAnimation tutorial(map.Manager());
    tutorial.Begin(MapAnimation::Completion([&](bool wasSomethingShown) {
      ++ended;
      EXPECT_TRUE(wasSomethingShown);
    }));
    map.Step(60);
    map.Tap("BottomPanel/Map");
    EXPECT_EQ(ended, 0);
    map.Tap("BottomPanel/Lives");
    EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Lives);
    map.Step(60);
    map.Pages().ShowPage(MapPage::Social);
    map.Step(60);
    if (locksToTeamPage) {
      EXPECT_EQ(ended, 0);
      map.Tap("BottomPanel/Shop");
      EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Social) << "the player must stay on the team page";
      if (joins) FastPropertiesHelper::Instance()->SetIsInSocialTeam(true);
      if (!joins) NetworkHelper::Connected = false;
      map.Step(10);
    }
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(map.Run.Data->Once.IsCompleted(KeySocialTutorialCompleted), completed);
    EXPECT_FALSE(map.Loop.FindFirst<MapTutorial>(true));
    map.Tap("BottomPanel/Shop");
    EXPECT_EQ(map.Pages().GetActivePage(), MapPage::Shop);
    engine::ResetPerRun();
  }
}

}  // namespace
}  // namespace game
