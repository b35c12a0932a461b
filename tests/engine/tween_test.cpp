// Tweens and sequences: when they move, what they call and in which order.
#include "engine/tween.h"

#include <gtest/gtest.h>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/one_shot.h"
#include "engine/value.h"

namespace engine {
namespace {

class TweenTest : public testing::Test {
 protected:
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  std::function<void()> Record(std::string what) {
    return [this, what] { recorded += what + " "; };
  }
  std::string TakeRecorded() { return std::exchange(recorded, {}); }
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
  loop.Step();
  EXPECT_NEAR(X(), 1, 1e-2);
  Steps(4);
  EXPECT_EQ(TakeRecorded(), "");
  loop.Step();
  EXPECT_EQ(X(), 6);
  EXPECT_EQ(TakeRecorded(), "there over ");
  EXPECT_EQ(loop.Tweens().Count(), 0);
}

TEST_F(TweenTest, EveryDurationTakesTheExactNumberOfFrames) {
  for (int frames = 1; frames <= 150; ++frames) {
    Sequence parts;
    for (int rest = frames; rest > 0; rest -= 7) parts.AppendInterval(float(std::min(rest, 7)) / 60.0f);
    Tween whole = Walk(1, float(frames) / 60.0f);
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
  Steps(9);
  EXPECT_NEAR(X(), 4, 1e-2);
  Steps(3);
  EXPECT_EQ(node.Position(), Vec3(5, 6, 0));
  node.SetAngle(350);
  RotateTo(node, 10, 0.1f).SetEase(Ease::Linear);
  Steps(3);
  EXPECT_NEAR(node.Rotation().z, 360, 1e-1);
  PunchScale(node, Vec3(0.5f), 0.2f, 3);
  Steps(6 + 3);
  EXPECT_NEAR(node.Scale().x, 1.35f, 0.01f);
  Steps(3);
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
  Steps(9);
  EXPECT_EQ(TakeRecorded(), expected);
  build(100);
  Steps(1);
  EXPECT_EQ(TakeRecorded(), expected);
  build(1).Complete();
  EXPECT_EQ(TakeRecorded(), expected);
  Sequence jumped = build(1);
  jumped.GoTo(0.07f);
  EXPECT_EQ(TakeRecorded(), "start a b c ");
  jumped.Kill();
  Steps(20);
  EXPECT_EQ(TakeRecorded(), "");
}

TEST_F(TweenTest, RepeatsStartOverGoBackOrContinue) {
  Sequence round;
  round.Append(Walk(1, 0.1f)).AppendCallback(Record("end")).InsertCallback(0, Record("begin"));
  round.SetRepeats(2).OnRepeat(Record("|"));
  Steps(7);
  EXPECT_LT(X(), 0.2f);
  Steps(5);
  EXPECT_EQ(TakeRecorded(), "begin end | begin end | ");

  Sequence back;
  back.AppendCallback(Record("0"))
      .Append(Walk(3, 0.1f))
      .InsertCallback(0.05f, Record("half"))
      .AppendCallback(Record("1"));
  back.SetRepeats(3, Repeat::BackAndForth);
  Steps(12);
  EXPECT_NEAR(X(), 1, 1e-2) << "the node must be back where it started";
  EXPECT_EQ(TakeRecorded(), "0 half 1 half 0 ");
  back.Complete();
  EXPECT_EQ(X(), 3);
  EXPECT_EQ(TakeRecorded(), "half 1 ");

  Tween on = Walk(1, 0.1f).SetRelative().SetRepeats(-1, Repeat::Incremental);
  Steps(20 * 6);
  EXPECT_NEAR(X(), 3 + 20, 1e-2);
  on.Complete();
  EXPECT_TRUE(on.IsAlive());
  on.Kill(true);
  EXPECT_FALSE(on.IsAlive());
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
  Node& other = Node::Make("other");
  MoveToX(other, 1, 0.1f).OnUpdate(Record("moved")).OnComplete(Record("done")).OnKill(Record("killed"));
  Sequence owned(other), free;
  owned.AppendInterval(0.1f).AppendCallback(Record("owned"));
  free.Append(MoveToX(other, 1, 0.1f).OnComplete(Record("nested"))).AppendCallback(Record("free"));
  loop.Step();
  other.InvalidateRefs();  // as if it had returned to its pool
  Steps(6);
  EXPECT_EQ(TakeRecorded(), "moved free ");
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
  Steps(1);
  EXPECT_EQ(TakeRecorded(), "killed late complete ");
  Steps(17);
  EXPECT_EQ(times, 3);
  EXPECT_EQ(loop.Tweens().Count(), 0);
  Sequence empty;
  empty.OnComplete(Record("empty"));
  EXPECT_EQ(TakeRecorded(), "");
  Steps(1);
  EXPECT_EQ(TakeRecorded(), "empty ");
}

// The map continues in this way after a step that has failed.
TEST_F(TweenTest, DestroyingACallbackMayCreateATween) {
  CallLater(0, [unused = OneShot<>([] {}, [this] { CallLater(0, Record("retry")); })] {});
  Steps(3);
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
  Steps(2);
  killed.Kill();
  Steps(1);
  EXPECT_EQ(TakeRecorded(), "killed ");
  Steps(4);
  EXPECT_EQ(TakeRecorded(), "there ");
}

TEST_F(TweenTest, ActionsRunLaterAndRepeatedlyAcrossSceneChanges) {
  CallLater(0.1f, Record("once"));
  CallLater(0.05f, {}).SetRepeats(-1).OnRepeat(Record("again")).SetOwner(node);
  CallLater(0.05f, Record("never")).Kill();
  Steps(7);
  EXPECT_EQ(TakeRecorded(), "again once again ");
  CallLater(0.1f, Record("late"));
  loop.ClearScene();
  Steps(6);
  EXPECT_EQ(TakeRecorded(), "late ");
}

TEST_F(TweenTest, SupportsSpeedPauseAndDelay) {
  Tween walk = Walk(6, 0.1f).SetDelay(0.05f);
  Steps(4);
  EXPECT_NEAR(X(), 1, 1e-2);
  walk.SetSpeed(3);
  Steps(1);
  EXPECT_NEAR(X(), 4, 1e-2);
  walk.Pause();
  Steps(5);
  EXPECT_TRUE(walk.IsAlive());
  EXPECT_FALSE(walk.IsPlaying());
  EXPECT_NEAR(X(), 4, 1e-2);
  walk.Play();
  Steps(1);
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
  EXPECT_LT(Eased(Ease::InBack, 0.6f, 3.03f), -0.2f);
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1);
  EXPECT_EQ(Eased(Ease::Default, 0.5f), 0.75f);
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
