// The map's opening sequence, including steps that fail or never end.
#include "map/new_map_animation_controller.h"

#include <gtest/gtest.h>

#include "support/expect_failures.h"
#include "support/map_fixture.h"

namespace game {
namespace {

// Log of the steps that have run. "a[shown][more] " means that step a was told that the previous step has
// shown something, and that a later one will show more.
std::string calls;

struct Step : MapAnimation {
  using Action = std::function<void(Completion)>;
  Step(char name, Action action, bool willProcess = false)
      : Name(name), Run(std::move(action)), WillShow(willProcess) {}
  Step(const Step& other) : Step(other.Name, other.Run, other.WillShow) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override {
    calls += Name;
    if (wasSomethingShown) calls += "[shown]";
    if (willMoreBeShown) calls += "[more]";
    calls += " ";
    Run(std::move(onComplete));
  }
  bool WillProcess() const override { return WillShow; }
  char Name;
  Action Run;
  bool WillShow;
};

class ChainTest : public testing::Test {
 protected:
  ChainTest() {
    map.StepUntilSettled();
    calls.clear();
    map.Chain().OnAnimationCompleted = [] { calls += "end"; };
  }
  template <class... Steps>
  void Run(Steps... steps) {
    NewMapAnimationController::Animations all;
    (all.push_back(std::make_unique<Step>(std::move(steps))), ...);
    map.Chain().Run(std::move(all));
  }
  MapFixture map{{.LevelsWon = 4}};
};

const auto shows = [](MapAnimation::Completion done) { done(true); };
const auto showsNothing = [](MapAnimation::Completion done) { done(false); };

TEST_F(ChainTest, StepsWithNothingToShowEndImmediately) {
  Run(Step('a', showsNothing), Step('b', shows), Step('c', showsNothing, true), Step('d', showsNothing));
  EXPECT_EQ(calls, "a[shown][more] b[more] c[shown] d end");
  EXPECT_TRUE(map.CanTap());
  calls.clear();
  Run(Step('a', shows), Step('b', shows));
  EXPECT_EQ(calls, "a[shown] b[shown] end") << "the previous chain must not affect this one";
}

TEST_F(ChainTest, TheNextStepFollowsOnceWhateverAStepDoes) {
  std::function<void(bool)> late;
  support::ExpectFailures(3);
  Run(Step('a', [](MapAnimation::Completion) { throw std::runtime_error("on purpose"); }),
      Step('b',
           [](MapAnimation::Completion done) {
             done(false);
             throw std::runtime_error("on purpose");
           }),
      Step('c',
           [](MapAnimation::Completion done) {
             done(true);
             done(false);
           }),
      Step('d', [](MapAnimation::Completion) {}),  // never calls its Completion
      Step('e', [&](MapAnimation::Completion done) { late = done; }), Step('f', shows));
  EXPECT_EQ(calls, "a[shown] b[shown] c d[shown] ");
  map.Step(2);
  EXPECT_EQ(calls, "a[shown] b[shown] c d[shown] e[shown] ");
  late(false);
  late(true);
  EXPECT_EQ(calls, "a[shown] b[shown] c d[shown] e[shown] f end");
}

TEST_F(ChainTest, NewsDuringAChainIsShownAfterwards) {
  const auto receivesNews = [this](MapAnimation::Completion done) {
    map.Chain().StartAnimationFlowOnFocusIn();
    done(true);
  };
  Run(Step('a', receivesNews), Step('b', receivesNews));
  EXPECT_EQ(calls, "a[shown] b[shown] endend") << "one more chain must show all the news";
}

// A step may fail after it has opened a dialog, for example because the disk is full.
TEST_F(ChainTest, ADialogOfAFailedStepDoesNotBlockTaps) {
  struct Failing : MapAnimation {
    explicit Failing(std::function<void()>& closed) : Closed(closed) {}
    void Process(bool, bool, Completion onComplete) override {
      Closed = EnableTaps(onComplete);
      throw std::runtime_error("on purpose");
    }
    bool WillProcess() const override { throw std::runtime_error("on purpose"); }
    std::function<void()>& Closed;
  };
  support::ExpectFailures(2);
  std::function<void()> closed;
  NewMapAnimationController::Animations steps;
  steps.push_back(std::make_unique<Failing>(closed));
  map.Chain().Run(std::move(steps));
  EXPECT_EQ(calls, "end");
  EXPECT_TRUE(map.CanTap());
  closed();
  EXPECT_TRUE(map.CanTap());
}

TEST_F(ChainTest, NewsAfterAReturnToTheGameWaitsForCertainDialogs) {
  map.Chain().StartAnimationFlowOnFocusIn();
  EXPECT_EQ(calls, "end");
  map.Chain().AnimationFlowInProgress = true;
  map.Chain().StartAnimationFlowOnFocusIn();
  EXPECT_EQ(calls, "end") << "a chain is already running";
  map.Chain().AnimationFlowInProgress = false;
  Dialog* dialog = map.Run.Dialogs.ShowDialog("NoConnectionDialog");
  map.Chain().StartAnimationFlowOnFocusIn();
  EXPECT_EQ(calls, "endend") << "the chain must not wait for this dialog";
  dialog->Close();
  map.Step(30);
  map.Manager().OnLevelStopClick(5);
  map.Chain().StartAnimationFlowOnFocusIn();
  EXPECT_EQ(calls, "endend") << "the player is about to start a level";
  map.Run.Dialogs.CloseCurrentDialog();
  map.Step(30);
  EXPECT_EQ(calls, "endendend");
  dialog = map.Run.Dialogs.ShowDialog("ChangeNameUserDialog");
  map.Chain().StartAnimationFlowOnFocusIn();
  EXPECT_EQ(calls, "endendend") << "the player may be typing in this dialog";
}

}  // namespace
}  // namespace game
