// Tweens and sequences: when they move, what they call and in which order.
#include "engine/tween.h"

#include <gtest/gtest.h>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/one_shot.h"
#include "engine/value.h"
#include "support/game_time.h"

namespace engine {
namespace {

using support::Advance;

class TweenTest : public testing::Test {
 protected:
  std::function<void()> Record(std::string what) {
    return [this, what] { recorded += what + " "; };
  }
  std::string TakeRecorded() { return std::exchange(recorded, {}); }
  // Moves the node to this x, at a constant speed.
  Tween Walk(float to, float seconds) { return MoveToX(node, to, seconds).SetEase(Ease::Linear); }
  float X() const { return node.Position().x; }

  Loop loop;
  Node& node = Node::Make("node");
  std::string recorded;
};

TEST_F(TweenTest, MovesFromTheNextFrameOnAndEndsOnTime) {
  loop.Step();
  loop.BeforeFrame.Subscribe([&] {
    if (loop.FrameNumber() == 2) Walk(6, 0.1f).OnComplete(Record("there")).OnKill(Record("over"));
  });
  loop.Step();
  EXPECT_EQ(X(), 0);
  loop.Step();  // the first of six steps
  EXPECT_NEAR(X(), 1, 1e-2);
  Advance(0.1 - 2 * StepSeconds);
  EXPECT_EQ(TakeRecorded(), "");
  loop.Step();
  EXPECT_EQ(X(), 6);
  EXPECT_EQ(TakeRecorded(), "there over ");
  EXPECT_EQ(loop.Tweens().Count(), 0);
}

TEST_F(TweenTest, EveryDurationTakesTheExactNumberOfFrames) {
  for (int frames = 1; frames <= 150; ++frames) {
    Sequence parts;  // of up to seven frames each; their rounding errors must not add up
    for (int rest = frames; rest > 0; rest -= 7) parts.AppendInterval(float(std::min(rest, 7)) * StepSeconds);
    Tween whole = Walk(1, float(frames) * StepSeconds);
    for (int i = 1; i < frames; ++i) loop.Step();
    ASSERT_TRUE(whole.IsAlive() && parts.IsAlive()) << frames;
    loop.Step();
    ASSERT_FALSE(whole.IsAlive() || parts.IsAlive()) << frames;
  }
}

TEST_F(TweenTest, StartValuesAreReadWhenTheMovementBegins) {
  node.SetPosition(Vec3(1, 5, 0));
  Sequence walk;
  walk.Append(Walk(3, 0.1f)).Append(Walk(2, 0.1f).SetRelative()).Join(MoveToY(node, 6, 0.1f));
  Advance(0.15);
  EXPECT_NEAR(X(), 3 + 1, 1e-2);
  Advance(0.05);
  EXPECT_EQ(node.Position(), Vec3(3 + 2, 6, 0));
}

TEST_F(TweenTest, RotationsTakeTheShortestWay) {
  node.SetAngle(350);
  RotateTo(node, 10, 0.1f).SetEase(Ease::Linear);
  Advance(0.05);
  EXPECT_NEAR(node.Rotation().z, 360, 1e-1);
}

TEST_F(TweenTest, APunchSwingsAndReturnsToTheOriginalScale) {
  PunchScale(node, Vec3(0.5f), 0.2f, 3);
  Advance(0.15);
  EXPECT_NEAR(node.Scale().x, 1.35f, 0.01f);
  Advance(0.05);
  EXPECT_EQ(node.Scale(), Vec3(1));
}

TEST_F(TweenTest, CallbacksRunOnceAndInOrderHoweverFarAJumpGoes) {
  auto build = [&](float speed) {
    Sequence inner, whole;
    inner.AppendInterval(0.1f).AppendCallback(Record("b")).AppendInterval(0.2f).AppendCallback(Record("e"));
    inner.SetSpeed(2);
    whole.Append(Walk(1, 0.1f).OnStart(Record("start")).OnComplete(Record("d")));
    whole.Insert(0, inner).InsertCallback(0, Record("a")).InsertCallback(0.06f, Record("c"));
    whole.AppendCallback([this] { recorded += "f" + std::to_string(int(X())); });
    whole.SetSpeed(speed).OnComplete(Record(" all"));
    return whole;
  };
  const std::string expected = "start a b c d e f1 all ";
  build(1);
  Advance(0.15);
  EXPECT_EQ(TakeRecorded(), expected);
  build(100);
  loop.Step();
  EXPECT_EQ(TakeRecorded(), expected);
  build(1).Complete();
  EXPECT_EQ(TakeRecorded(), expected);
  Sequence jumped = build(1);
  jumped.GoTo(0.07f);
  EXPECT_EQ(TakeRecorded(), "start a b c ");
  jumped.Kill();
  Advance(0.3);
  EXPECT_EQ(TakeRecorded(), "");
}

TEST_F(TweenTest, RepeatsStartOverOrGoBack) {
  Sequence round;
  round.Append(Walk(1, 0.1f)).AppendCallback(Record("end")).InsertCallback(0, Record("begin"));
  round.SetRepeats(2).OnRepeat(Record("|"));
  Advance(0.1 + StepSeconds);
  EXPECT_LT(X(), 0.2f) << "the second run must start at 0 again";
  Advance(0.1 - StepSeconds);
  EXPECT_EQ(TakeRecorded(), "begin end | begin end | ");

  Sequence back;
  back.AppendCallback(Record("0"))
      .Append(Walk(3, 0.1f))
      .InsertCallback(0.05f, Record("half"))
      .AppendCallback(Record("1"));
  back.SetRepeats(3, Repeat::BackAndForth);
  Advance(0.2);
  EXPECT_NEAR(X(), 1, 1e-2) << "the node must be back where it started";
  EXPECT_EQ(TakeRecorded(), "0 half 1 half 0 ");
  back.Complete();
  EXPECT_EQ(X(), 3);
  EXPECT_EQ(TakeRecorded(), "half 1 ");

  Tween endless = Walk(1, 0.1f).SetRepeats(-1);
  endless.Complete();
  EXPECT_TRUE(endless.IsAlive());
  endless.Kill(true);
  EXPECT_FALSE(endless.IsAlive());
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
  Node& other = Node::Make("other");
  MoveToX(other, 1, 0.1f).OnUpdate(Record("moved")).OnComplete(Record("done")).OnKill(Record("killed"));
  Sequence owned(other), free;
  owned.AppendInterval(0.1f).AppendCallback(Record("owned"));
  free.Append(MoveToX(other, 1, 0.1f).OnComplete(Record("nested"))).AppendCallback(Record("free"));
  loop.Step();
  other.InvalidateRefs();  // as if it had returned to its pool
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "moved free ");
}

TEST_F(TweenTest, KillTweensLeavesSequencesAlone) {
  Walk(1, 1);
  Sequence keeps;
  keeps.Append(MoveToY(node, 1, 0.1f));
  EXPECT_EQ(KillTweens(node), 1) << "tweens in a sequence belong to the sequence";
  EXPECT_EQ(KillTweens(node), 0);
  EXPECT_TRUE(keeps.IsAlive());
}

TEST_F(TweenTest, CallbacksMayEndCompleteAndRestartTheirOwnSequence) {
  Sequence killed, completed, restarted;
  killed.AppendCallback([&] { killed.Kill(); }).AppendCallback(Record("never")).OnKill(Record("killed"));
  completed.AppendCallback([&] { completed.Kill(true); }).AppendInterval(1).AppendCallback(Record("late"));
  completed.OnComplete(Record("complete"));
  int times = 0;
  restarted.AppendInterval(0.1f).OnComplete([&] {
    if (++times < 3) restarted.GoTo(0);
    for (int i = 0; i < 100; ++i)
      Sequence().AppendCallback(Record("")).Kill();  // makes the store of tweens grow and shrink
  });
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "killed late complete ");
  Advance(3 * 0.1);
  EXPECT_EQ(times, 3);
  EXPECT_EQ(loop.Tweens().Count(), 0);
}

TEST_F(TweenTest, AnEmptySequenceCompletesInTheNextFrame) {
  Sequence empty;
  empty.OnComplete(Record("empty"));
  EXPECT_EQ(TakeRecorded(), "");
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "empty ");
}

// The map continues in this way after a step that has failed: the callback owns a OneShot that is never
// called. When the callback is destroyed, the OneShot runs its second function.
TEST_F(TweenTest, DestroyingACallbackMayCreateATween) {
  CallLater(nullptr, 0, [unused = OneShot<>([] {}, [this] { CallLater(nullptr, 0, Record("retry")); })] {});
  for (int i = 0; i < 3; ++i) loop.Step();
  EXPECT_EQ(TakeRecorded(), "retry ");
}

Routine WaitFor(Tween tween, std::function<void()> then) {
  co_await tween;
  then();
}

TEST_F(TweenTest, RoutinesWaitForATweenHoweverItEnds) {
  loop.SceneHost().StartRoutine(WaitFor(Walk(1, 0.1f), Record("there")));
  Tween killed = Walk(1, 1);
  loop.SceneHost().StartRoutine(WaitFor(killed, Record("killed")));
  loop.Step();
  killed.Kill();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "killed ");
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "there ");
}

TEST_F(TweenTest, ActionsRunLaterAndRepeatedlyAcrossSceneChanges) {
  CallLater(nullptr, 0.1f, Record("once"));
  CallLater(node, 0.05f, {}).SetRepeats(-1).OnRepeat(Record("again"));
  CallLater(nullptr, 0.05f, Record("never")).Kill();
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "again once again ");
  CallLater(nullptr, 0.1f, Record("late"));
  loop.ClearScene();
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "late ");
}

TEST_F(TweenTest, SupportsSpeedAndDelay) {
  Tween walk = Walk(6, 0.1f).SetDelay(0.05f);  // one unit per step
  Advance(0.05);
  EXPECT_NEAR(X(), 0, 1e-2);
  loop.Step();
  EXPECT_NEAR(X(), 1, 1e-2);
  walk.SetSpeed(3);
  loop.Step();
  EXPECT_NEAR(X(), 1 + 3, 1e-2);
  loop.Step();
  EXPECT_EQ(X(), 6);
}

TEST(Ease, EveryEaseGoesFromStartToEndWithoutAJump) {
  for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
    const Ease ease = Ease(i);
    EXPECT_EQ(Eased(ease, 0), 0);
    EXPECT_EQ(Eased(ease, 1), 1);
    float last = 0;
    for (int step = 1; step <= 1000; ++step) {
      const float value = Eased(ease, float(step) / 1000);
      EXPECT_LT(std::abs(value - last), 0.06f) << i << " at " << step;
      last = value;
    }
  }
}

TEST(Ease, ChangesTheSpeedAndMayPassTheEnds) {
  EXPECT_EQ(Eased(Ease::Default, 0.5f), 0.75f) << "fast at first, then slower";
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1) << "must pass the target before it returns";
  constexpr float largeOvershoot = 3.03f;
  EXPECT_LT(Eased(Ease::InBack, 0.6f, largeOvershoot), -0.2f) << "must first move backwards";
}

TEST(Ease, ACurvePassesItsPoints) {
  Curve curve;
  ASSERT_TRUE(ReadField(Value::Parse("[[0, 0], [0.4, 1.2], [1, 1]]"), curve));
  EXPECT_EQ(curve.At(-1), 0);
  EXPECT_FLOAT_EQ(curve.At(0.4f), 1.2f);
  EXPECT_EQ(curve.At(2), 1);
  EXPECT_GT(curve.At(0.5f), 1.2f) << "the curve must be smooth";
  EXPECT_FALSE(ReadField(Value::Parse("[[1, 0], [0, 1]]"), curve));
}

}  // namespace
}  // namespace engine
