// The crown rush, in which the player's crowns are at stake during each level.
#include <gtest/gtest.h>

#include "app/focus_listener.h"
#include "board/level_outcome.h"
#include "data/keys.h"
#include "events/crown_rush_event_manager.h"
#include "levels/item_types.h"
#include "support/event_fixture.h"

namespace game {
namespace {

using enum ItemType;

struct CrownRushTest : testing::Test, support::EventFixture {
  // Key of the player's stored state. "12:2" means two crowns in the event with the id 12.
  static constexpr const char* Key = "CrownRush7";

  // Starts the crown rush with the id 12 for a player with this stored state.
  CrownRushEventManager& Begin(const std::string& stored = "") {
    if (!stored.empty()) Store(Key, stored);
    Announce({Event(12, GeneralEventManager::CROWN_RUSH)});
    return *GeneralEventManager::CrownRush();
  }
  LevelOutcome Attempt() {
    LevelOutcome outcome({.LevelNo = 30, .UserId = User});
    outcome.Stars = 1;
    return outcome;
  }
  void StartLevel() {
    LevelOutcome attempt = Attempt();
    OnLevelStarted(attempt);
  }
};

TEST_F(CrownRushTest, AWinBringsACrownAndALossTakesAll) {
  const CrownRushEventManager& event = Begin("12:2");
  StartLevel();
  EXPECT_EQ(Stored(Key), "12:0") << "players who close the game now must lose their crowns";
  EXPECT_EQ(Stored(KeyCrownRushBackup), "12:2") << "after a crash, the crowns must return";
  EXPECT_EQ(event.SpecialItems(), (std::vector{Rocket, Bomb, Rocket, Bomb}))
      << "the crowns must count in this level";
  LevelOutcome outcome = Attempt();
  FinishWin(outcome);
  EXPECT_EQ(Stored(Key), "12:3");
  EXPECT_EQ(event.PreviousCrownStage(), 2);

  StartLevel();
  OnLevelLost(Attempt());
  EXPECT_EQ(Stored(Key), "12:0");
  EXPECT_EQ(event.PreviousCrownStage(), 3);
  StartLevel();
  EXPECT_EQ(Stored(KeyCrownRushBackup), "");
}

TEST_F(CrownRushTest, ARepeatedCallForTheSameWinDoesntCount) {
  const CrownRushEventManager& event = Begin("12:1");
  StartLevel();
  LevelOutcome outcome = Attempt();
  for (int call = 0; call < 2; ++call) {
    FinishWin(outcome);
    EXPECT_EQ(event.CrownStage(), 2);
    EXPECT_EQ(event.PreviousCrownStage(), 1);
  }
}

TEST_F(CrownRushTest, ThreeCrownsAreTheMaximum) {
  Begin("12:3");
  StartLevel();
  LevelOutcome outcome = Attempt();
  FinishWin(outcome);
  EXPECT_EQ(Stored(Key), "12:3");
}

TEST_F(CrownRushTest, AnUpdateOfTheEventDuringALevelCostsNoCrowns) {
  const CrownRushEventManager& event = Begin("12:2");
  StartLevel();
  Announce({Event(12, GeneralEventManager::CROWN_RUSH, 2000)});
  EXPECT_EQ(event.Duration(), 2000);
  LevelOutcome outcome = Attempt();
  FinishWin(outcome);
  EXPECT_EQ(Stored(Key), "12:3");
}

TEST_F(CrownRushTest, CrownsDontCountInTheNextRush) {
  Begin("12:2");
  StartLevel();
  Announce({Event(13, GeneralEventManager::CROWN_RUSH)});
  LevelOutcome outcome = Attempt();
  FinishWin(outcome);
  EXPECT_EQ(Stored(Key), "13:1");
}

TEST_F(CrownRushTest, CrownsAreKeptIfTheServerOmitsTheEventOnce) {
  Begin("12:2");
  Announce({});
  EXPECT_FALSE(GeneralEventManager::CrownRush());
  Announce({Event(12, GeneralEventManager::CROWN_RUSH)});
  EXPECT_EQ(GeneralEventManager::CrownRush()->CrownStage(), 2);
}

TEST_F(CrownRushTest, TheNextRushStartsEvenIfTheLastOneIsStillListed) {
  Clock.Advance(0.5);  // the server omits fractions of seconds
  Begin("12:2");
  Clock.Advance(1100);  // the first rush is over
  EXPECT_FALSE(GeneralEventManager::CrownRush());
  Announce({Event(12, GeneralEventManager::CROWN_RUSH, 0), Event(13, GeneralEventManager::CROWN_RUSH)});
  Clock.Advance(30);
  ASSERT_TRUE(GeneralEventManager::CrownRush());
  EXPECT_EQ(Stored(Key), "13:0");
}

TEST_F(CrownRushTest, ASecondRushCostsNoCrownsAfterARestart) {
  Store(Key, "12:2");
  Announce({Event(11, GeneralEventManager::CROWN_RUSH), Event(12, GeneralEventManager::CROWN_RUSH)});
  EXPECT_EQ(GeneralEventManager::CrownRush()->CrownStage(), 2);
}

TEST_F(CrownRushTest, CrownsAreReturnedAfterACrash) {
  Begin("12:2");
  StartLevel();
  FocusListener::RestoreGamePlayCrash();
  Events.Init();
  EXPECT_EQ(Stored(Key), "12:2");
  EXPECT_EQ(GeneralEventManager::CrownRush()->CrownStage(), 2);
  LevelOutcome attempt = Attempt();
  OnLevelStarted(attempt);
  CancelAttempt(attempt);
  EXPECT_EQ(Stored(Key), "12:2") << "a level that can't start must cost nothing";
}

TEST_F(CrownRushTest, TheStoredStateDecidesHowARushStarts) {
  const struct {
    const char *Text, *Expected;
    bool OpensDialog;
  } cases[] = {{"", "12:0", true},         // the player's first rush
               {"11:3", "12:0", true},     // crowns from an earlier rush
               {"12:1", "12:1", false},    // the game was restarted during this rush
               {"12:2:1", "12:0", false},  // damaged: too many numbers
               {"12:x", "12:x", false},    // damaged: not a number
               {"12:7", "12:7", false}};   // more crowns than possible
  for (const auto& [text, expected, opensDialog] : cases) {
    SCOPED_TRACE(text);
    Events.ResetAndRemoveEvent(GeneralEventManager::CROWN_RUSH, 12);
    const CrownRushEventManager& event = Begin(text);
    EXPECT_EQ(Stored(Key), expected);
    EXPECT_EQ(event.ShouldShowInfoPopupAutomatically, opensDialog);
    EXPECT_LE(event.SpecialItems().size(), 6u) << "three crowns are worth three rockets and three bombs";
  }
}

TEST_F(CrownRushTest, TheDialogOpensByItselfForTheFirstTenCrowns) {
  CrownRushEventManager& event = Begin("12:0");
  for (int crown = 1; crown <= 11; ++crown) {
    StartLevel();
    event.LevelWin();
    EXPECT_EQ(event.ShouldShowInfoPopupAutomatically, crown <= 10);
    event.InfoPopupDisplayedAutomatically();
    event.LevelLost();
  }
}

}  // namespace
}  // namespace game
