// Order of the calls in a frame, and lifetime of nodes, components, templates and routines.
#include <gtest/gtest.h>

#include "engine/fields.h"
#include "engine/hold.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/one_shot.h"
#include "engine/per_run.h"
#include "engine/signal.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "support/expect_failures.h"

namespace engine {
namespace {

// Calls recorded by the probes, in order. "a.frame" is the call of OnFrame on the probe with the mark "a".
std::string recorded;

class Probe : public Component {
 public:
  std::string Mark;
  int Count = 0;
  Ref<Node> Other;
  std::vector<Link<Probe>> Friends;
  engine::Action Click;

  void Describe(Fields& fields) override {
    fields("Mark", Mark);
    fields("Count", Count);
    fields("Other", Other);
    fields("Friends", Friends);
    fields("Click", Click);
    fields.Action("Clicked", [this] { Record("clicked"); });
  }
  void Record(const char* what) { recorded += Mark + "." + what + " "; }
  void OnCreated() override { Record("created"); }
  void OnStart() override { Record("start"); }
  void OnFrame() override { Record("frame"); }
  void OnLateFrame() override { Record("late"); }
  void OnEnabled() override { Record("on"); }
  void OnDisabled() override { Record("off"); }
  void OnDestroyed() override { Record("destroyed"); }

  Routine Wait(int frames) {
    for (int i = 0; i < frames; ++i) {
      Record("waits");
      co_await NextFrame();
    }
    Record("waited");
  }
  Routine Outer() {
    Record("outer");
    co_await Wait(1);
    Record("between");
    co_await Seconds(0.05f);
    Record("after");
  }
  Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("on purpose");
  }
  Routine Catches() {
    try {
      co_await Fails();
    } catch (const std::exception&) {
      Record("caught");
    }
  }
  Routine AtTheEnd() {
    co_await EndOfFrame();
    Record("drawn");
  }
  Routine SwitchesItselfOff() {
    Host().SetActive(false);
    co_await NextFrame();
    Record("never");
  }
  Routine SwitchesItselfOffWhileWaiting() {
    co_await Until([this] {
      if (++Count > 1) Host().SetActive(false);
      return Count > 1;
    });
    Record("never");
  }
};
const Register<Probe> registered{"Probe"};

class EngineTest : public testing::Test {
 protected:
  EngineTest() { recorded.clear(); }
  std::string TakeRecorded() { return std::exchange(recorded, {}); }
  Probe& MakeProbe(std::string mark, Node* parent = nullptr) {
    Node& node = Node::Make(mark, parent);
    node.SetActive(false);
    Probe& probe = node.Add<Probe>();
    probe.Mark = mark;
    node.SetActive(true);
    return probe;
  }
  // Creates a probe that records only what its routines do.
  Probe& MakeRoutineHost(std::string mark) {
    Probe& probe = MakeProbe(mark);
    probe.SetEnabled(false);
    recorded.clear();
    return probe;
  }
  Loop loop;
};

TEST_F(EngineTest, AFrameRunsInTheDefinedOrder) {
  Probe& a = MakeProbe("a");
  EXPECT_EQ(TakeRecorded(), "a.created a.on ");
  a.StartRoutine(a.Wait(1));
  a.StartRoutine(a.AtTheEnd());
  loop.Draw = [] { recorded += "draw "; };
  EXPECT_EQ(TakeRecorded(), "a.waits ");
  loop.Step();
  EXPECT_EQ(loop.FrameNumber(), 1u);
  EXPECT_EQ(TakeRecorded(), "a.start a.frame a.waited a.late draw a.drawn ");
  CallLater(nullptr, 0, [this] { MakeProbe("b"); });
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.frame b.created b.on a.late b.start draw ")
      << "b must be complete when it is first drawn";
}

TEST_F(EngineTest, SwitchingOffANodeAffectsAllBelowAndEndsRoutines) {
  Probe& a = MakeProbe("a");
  Probe& b = MakeProbe("b", &a.Host());
  loop.Step();
  TakeRecorded();
  b.StartRoutine(b.Wait(9));
  a.Host().SetActive(false);
  EXPECT_EQ(TakeRecorded(), "b.waits a.off b.off ");
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "");
  a.Host().SetActive(true);
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.on b.on a.frame b.frame a.late b.late ");

  b.StartRoutine(b.SwitchesItselfOff());
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "b.off a.frame a.late ");
  a.Host().Destroy();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.frame a.late a.off a.destroyed b.destroyed ") << "b was off already";
}

// While its node is being removed, moves `Rescued` out of that node and `Added` into it.
class Mover : public Component {
 public:
  Link<Node> Rescued, Added;
  void OnDestroyed() override {
    Rescued->InvalidateAllRefs();  // as if it had returned to its pool
    Rescued->SetParent(nullptr);
    Added->SetParent(&Host());
  }
};

TEST_F(EngineTest, RemovesOnlyWhatIsBelowANodeAfterItsLastHooks) {
  Node& leaving = Node::Make("leaving");
  Mover& mover = leaving.Add<Mover>();
  mover.Rescued = MakeProbe("rescued", &leaving).Host();
  mover.Added = MakeProbe("added").Host();
  loop.Step();
  TakeRecorded();
  leaving.Destroy();
  leaving.InvalidateAllRefs();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "rescued.frame added.frame rescued.late added.late added.off added.destroyed ");
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "rescued.frame rescued.late ");
}

// Activates another node while its own node is being removed.
class Waker : public Component {
 public:
  Link<Node> Sleeper;
  void OnDestroyed() override { Sleeper->SetActive(true); }
};

TEST_F(EngineTest, CallsNoHooksAfterTheLastOne) {
  Node& leaving = Node::Make("leaving");
  Node& sleeper = MakeProbe("sleeper", &leaving).Host();
  sleeper.SetActive(false);
  Node::Make("waker", &leaving).Add<Waker>().Sleeper = sleeper;
  TakeRecorded();
  leaving.Destroy();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "sleeper.destroyed ");
}

TEST_F(EngineTest, CallsTheLastHooksOnceEvenIfAComponentIsDestroyedTwice) {
  Probe& a = MakeProbe("a");
  loop.Step();
  TakeRecorded();
  for (int i = 0; i < 2; ++i) Node::Destroy(a);
  loop.Step();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.frame a.late a.off a.destroyed ");
}

TEST_F(EngineTest, RoutinesAwaitTimeAndEachOther) {
  Probe& a = MakeRoutineHost("a");
  const RoutineHandle outer = a.StartRoutine(a.Outer());
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.outer a.waits a.waited a.between ");
  loop.Step();
  loop.Step();
  EXPECT_TRUE(outer.Running());
  EXPECT_EQ(TakeRecorded(), "");
  loop.Step();  // 0.05 s is three steps
  EXPECT_EQ(TakeRecorded(), "a.after ");
  EXPECT_FALSE(outer.Running());
  EXPECT_EQ(loop.Routines().Count(), 0);
}

TEST_F(EngineTest, RoutinesPropagateExceptions) {
  Probe& a = MakeRoutineHost("a");
  a.StartRoutine(a.Catches());
  const RoutineHandle fails = a.StartRoutine(a.Fails());
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.caught ");
  EXPECT_FALSE(fails.Running());
  EXPECT_EQ(loop.Routines().Count(), 0);
  support::ExpectFailures(1);
}

TEST_F(EngineTest, AStoppedRoutineDoesNotContinue) {
  Probe& a = MakeRoutineHost("a");
  RoutineHandle stopped = a.StartRoutine(a.Wait(2));
  stopped.Stop();
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "a.waits ");
  EXPECT_EQ(loop.Routines().Count(), 0);

  a.StartRoutine(a.SwitchesItselfOffWhileWaiting());
  loop.Step();
  EXPECT_EQ(TakeRecorded(), "");
  EXPECT_EQ(loop.Routines().Count(), 0);
}

// Uses an empty reference in OnStart and in a routine.
class EmptyRefUser : public Probe {
 public:
  void OnStart() override { Other->Name = "x"; }
  Routine Later() {
    co_await NextFrame();
    Other->Name = "x";
  }
};

TEST_F(EngineTest, AFailureReportNamesTheCallbackAndItsObject) {
  std::string log;
  SetLogSink([&](LogLevel, std::string_view tag, std::string_view text) {
    log.append(tag).append(": ").append(text).append("\n");
  });
  Node& house = Node::Make("House");
  EmptyRefUser& user = Node::Make("Attic", &house).Add<EmptyRefUser>();
  Signal<> signal;
  signal.Subscribe(user, [&] { user.Other->Name = "x"; });
  CallLater(user, 0, [&] { user.Other->Name = "x"; });
  user.StartRoutine(user.Later());
  loop.Step();
  signal();
  user.Host().Destroy();
  loop.Step();
  SetLogSink({});
  EXPECT_EQ(log,
            "OnStart of EmptyRefUser at House/Attic: an empty reference to Node was used\n"
            "Routine of EmptyRefUser at House/Attic: an empty reference to Node was used\n"
            "Tween of EmptyRefUser at House/Attic: an empty reference to Node was used\n"
            "Signal of EmptyRefUser at House/Attic: an empty reference to Node was used\n");
  support::ExpectFailures(4);
}

TEST_F(EngineTest, RefsEndWhenAnObjectReturnsToItsPoolAndLinksWhenItIsDestroyed) {
  Probe& a = MakeProbe("a");
  Ref<Probe> ref = a;
  Link<Probe> link = a;
  Ref<Component> base = ref;
  a.Host().InvalidateAllRefs();
  EXPECT_FALSE(ref);
  EXPECT_FALSE(base);
  EXPECT_TRUE(link);
  EXPECT_THROW(ref->Record("x"), EmptyReferenceError);
  ref = a;
  a.Host().Destroy();
  EXPECT_TRUE(ref);
  loop.Step();
  EXPECT_FALSE(ref);
  EXPECT_FALSE(link);
}

TEST_F(EngineTest, ANewChildIsAtTheWorldPositionOfItsParentAndFollowsIt) {
  Node& parent = Node::Make("parent");
  parent.SetPosition(Vec3(1, 2, 0));
  Node& child = Node::Make("child", &parent);
  EXPECT_EQ(child.WorldPosition(), Vec3(1, 2, 0));
  parent.SetPosition(Vec3(3, 2, 0));
  Node& second = Node::Make("second", &parent);
  parent.SetPosition(Vec3(4, 2, 0));
  EXPECT_EQ(second.WorldPosition(), Vec3(4, 2, 0));
}

TEST_F(EngineTest, PositionsFollowTheParentAndSurviveAChangeOfParent) {
  Node& parent = Node::Make("parent");
  Node& child = Node::Make("child", &parent);
  parent.SetPosition(Vec3(1, 2, 0));
  parent.SetAngle(90);
  parent.SetScale(2);
  child.SetPosition(Vec3(1, 0, 0));
  EXPECT_NEAR(child.WorldPosition().x, 1, 1e-5);
  EXPECT_NEAR(child.WorldPosition().y, 4, 1e-5);
  child.SetParent(nullptr);
  EXPECT_NEAR(child.Position().y, 4, 1e-5);
  EXPECT_NEAR(child.Rotation().z, 90, 1e-3);
  EXPECT_NEAR(child.Scale().x, 2, 1e-5);
  child.SetParent(&parent, Keep::Local);
  EXPECT_NEAR(child.WorldScale().x, 4, 1e-5);
  child.SetRotation({0, 90, 0});
  EXPECT_NEAR(child.ToWorld({1, 0, 0}).x, child.WorldPosition().x, 1e-4)
      << "a card turned about y is edge-on";
}

constexpr const char* familyTemplate = R"({
  "name": "family", "active": false, "order": 5,   // so that the caller can fill it first
  "components": { "Probe": { "Mark": "f", "Other": "son/dog", "Friends": ["son", "."], "Click": "Probe.Clicked" } },
  "children": [
    { "name": "son", "at": [1, 2], "components": { "Probe": { "Mark": "s", "Click": "Probe.Clicked" } },
      "children": [ { "name": "dog" } ] }
  ]
})";

TEST_F(EngineTest, ATemplateCopyRefersToItsOwnPartsAndStartsWhenSwitchedOn) {
  auto made = Template::FromText("family", familyTemplate);
  EXPECT_TRUE(made->FindErrors().empty());
  Node& first = made->Instantiate();
  Node& second = made->Instantiate(nullptr, Vec3(3, 0, 0));
  EXPECT_EQ(TakeRecorded(), "");
  Probe& probe = *second.Get<Probe>();
  probe.Mark = "F";
  second.SetActive(true);
  EXPECT_EQ(TakeRecorded(), "F.created F.on s.created s.on ");
  EXPECT_EQ(probe.Other->Parent()->Parent(), &second);
  EXPECT_EQ(probe.Friends[0].Get(), second.Child(0).Get<Probe>());
  EXPECT_EQ(probe.Other->Order, 5 + 2) << "nodes must be drawn in the order of the file";
  first.Get<Probe>()->Click();
  EXPECT_EQ(TakeRecorded(), "f.clicked ");
}

TEST_F(EngineTest, ATemplateReportsItsErrors) {
  struct Case {
    const char *Text, *Wrong;
  };
  for (const Case& wrong : std::initializer_list<Case>{
           {R"({"name":"n","components":{"Probe":{"Marc":"x"}}})", "n Probe.Marc: unknown field"},
           {R"({"name":"n","children":[{"name":"c","components":{"Probe":{"Other":"no/way"}}}]})",
            "n/c Probe.Other: no such node: \"no/way\""},
           {R"({"name":"n","components":{"Probe":{"Count":1.5}}})", "n Probe.Count: invalid value: 1.5"},
           {R"({"name":"n","components":{"Probe":{"Click":"Probe.Go"}}})",
            "n Probe.Click: no such action: Probe.Go"}}) {
    const std::vector<std::string> errors = Template::FromText("t", wrong.Text)->FindErrors();
    ASSERT_EQ(errors.size(), 1u) << wrong.Text;
    EXPECT_EQ(errors[0], wrong.Wrong);
  }
  EXPECT_THROW(Template::FromText("t", R"({"name":"n","colour":{}})"), ValueError) << "an unknown field";
  EXPECT_THROW(Template::FromText("t", R"({"name":"n","name":"m"})"), ValueError) << "a field set twice";
  EXPECT_THROW(Template::FromText("t", R"({"name":"n",})"), ValueError) << "a comma too many";
}

TEST_F(EngineTest, HoldsAreReleasedOnceAndNeverAffectALaterAttempt) {
  HoldCounter falls("falls");
  int freed = 0;
  falls.OnFree = [&] { ++freed; };
  Hold a = falls.Take(), b = falls.Take();
  a.Release();
  a.Release();
  EXPECT_EQ(falls.Count(), 1);

  falls.Reset();  // the next attempt at the level begins
  Hold c = falls.Take();
  b.Release();
  EXPECT_EQ(falls.Count(), 1);
  c = {};
  EXPECT_TRUE(falls.IsFree());
  EXPECT_EQ(freed, 1);
}

TEST_F(EngineTest, AFailureAtTheEndOfAHoldIsReported) {
  HoldCounter turn("turn");
  turn.OnFree = [] { throw std::runtime_error("no jelly"); };
  Hold last = turn.Take();
  last = {};
  support::ExpectFailures(1);
}

// The old handler owns a OneShot that is never called. When the handler is destroyed, the OneShot runs
// `subscribe`.
TEST_F(EngineTest, DestroyingAHandlerMayUseItsSignal) {
  Signal<> signal;
  const auto subscribe = [&] { signal.Subscribe([] { recorded += "new "; }); };
  const uint64_t old = signal.Subscribe([unused = OneShot<>([] {}, subscribe)] {});
  signal.Unsubscribe(old);
  signal();
  EXPECT_EQ(TakeRecorded(), "new ");
}

PerRun<int> perRunValue{7};

TEST(EngineRun, ASecondRunStartsWithTheInitialValues) {
  for (int run = 0; run < 2; ++run) {
    Loop loop;
    EXPECT_EQ(*perRunValue, 7);
    EXPECT_EQ(loop.Roots().size(), 0u);
    perRunValue = 8;
    Node::Make("x").Add<Probe>();
    loop.ApplicationHost();
    loop.ClearScene();
    EXPECT_EQ(loop.Roots().size(), 1u);
  }
}

}  // namespace
}  // namespace engine
