// Animation clips: movement of the parts, events, and transitions between states.
#include "engine/animator.h"

#include <gtest/gtest.h>

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "support/game_time.h"

namespace engine {
namespace {

using support::Advance;

std::string recorded;  // events and actions, in the order in which they happened

class Listener : public Component {
 public:
  void Describe(Fields& fields) override {
    fields.Action("Clap", [this] { recorded += Format("clap at {0:0.0} ", Host().Child(0).Position().x); });
    fields.Action("Hide", [this] { Host().SetActive(false); });
  }
};
const Register<Listener> registered{"AnimatorListener"};

// A node with an animator and a part named "Body", which is at x = 1 when at rest.
class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    recorded.clear();
    node.Add<Listener>();
    body.SetPosition(Vec3(1, 1, 0));
    body.Add<Sprite>().Color = {1, 0, 0, 1};
    animator.EventRaised.Subscribe([](const Clip::Event& event) {
      recorded += event.Name + (event.Value.empty() ? "" : "=" + event.Value) + " ";
    });
    animator.Completed.Subscribe([](const Clip& clip) { recorded += "/" + clip.Name + " "; });
  }
  // Activates the node with these clips, so that the start state plays.
  void Start(const char* clips) {
    set = ClipSet::FromText(clips);
    animator.Clips = &set;
    node.SetActive(true);
  }
  std::string TakeRecorded() { return std::exchange(recorded, {}); }

  static Node& MakeInactive() {
    Node& node = Node::Make("node");
    node.SetActive(false);
    return node;
  }

  Loop loop;
  ClipSet set;
  Node& node = MakeInactive();
  Node& body = Node::Make("Body", &node);
  Animator& animator = node.Add<Animator>();
};

TEST_F(AnimatorTest, MovesPartsAndResetsThemInTheNextState) {
  Start(R"({
    "start": "Grow",
    "states": {
      "Grow": { "parts": { "Body": { "scale": [[0, 1], [0.5, [2, 1]], [1, 1]] } } },
      "Walk": {
        "parts": { "Body": { "at": [[0, [0, 0]], [0.2, [2, 0], "Linear"]], "alpha": [[0, 0.5]],
                             "picture": [[0, "effects/star"], [0.1, "effects/ring"]] } },
        "then": "Rest"
      },
      "Rest": { "length": 0.1 }
    }
  })");
  const Sprite& sprite = *body.Get<Sprite>();
  Advance(0.5);
  EXPECT_NEAR(body.Scale().x, 2, 1e-2);

  animator.Play("Walk");
  EXPECT_EQ(body.Scale().x, 1) << "a new state must reset the changes of the last one";
  EXPECT_EQ(sprite.Color.A, 0.5f);
  Advance(0.1);
  EXPECT_NEAR(body.Position().x, 2, 1e-2) << "half of the way, from its position at rest";
  EXPECT_EQ(sprite.Picture.Name(), "effects/ring");

  Advance(0.2);
  EXPECT_TRUE(animator.IsInState("Rest"));
  EXPECT_FALSE(animator.IsPlaying());
  EXPECT_EQ(body.Position().x, 1);
  EXPECT_EQ(sprite.Color.A, 1);
}

TEST_F(AnimatorTest, EventsHappenOnceAndInOrderAtAnySpeed) {
  Start(R"({
    "states": {
      "Walk": {
        "parts": { "Body": { "at": [[0, [0, 0]], [0.2, [2, 0], "Linear"]] } },
        "events": [[0.1, "AnimatorListener.Clap"], [0, "begin"], [0.2, "end", "value"]], "then": "Rest"
      },
      "Rest": { "length": 0.1, "events": [[0.05, "rested"]] }
    }
  })");
  for (float speed : {1.0f, 0.3f, 7.0f, 100.0f}) {
    animator.Speed = speed;
    animator.Play("Walk");
    EXPECT_EQ(TakeRecorded(), "") << "no event may happen before the next frame";
    Advance(0.3 / speed);
    EXPECT_EQ(TakeRecorded(), "begin clap at 2.0 AnimatorListener.Clap end=value /Walk rested /Rest ")
        << speed;
  }
}

TEST_F(AnimatorTest, ALoopRaisesItsEventsInEachRun) {
  Start(R"({
    "states": { "Round": { "length": 0.1, "loops": true, "events": [[0, "begin"], [0.05, "half"], [0.1, "end"]] } }
  })");
  animator.Play("Round");
  Advance(0.2);
  EXPECT_EQ(TakeRecorded(), "begin half end /Round begin half end /Round begin ");
}

TEST_F(AnimatorTest, SkipsTheEventsBeforeTheStartingPoint) {
  Start(R"({
    "states": {
      "Round": { "length": 0.1, "loops": true, "events": [[0, "begin"], [0.1, "end"]] },
      "Walk": { "length": 0.1, "events": [[0, "begin"], [0.1, "end"]] }
    }
  })");
  animator.Play("Round", 0.7f);
  Advance(0.03);
  EXPECT_EQ(TakeRecorded(), "end /Round begin ");
  animator.Play("Walk", 1);
  Advance(0.03);
  EXPECT_EQ(TakeRecorded(), "/Walk ");
}

TEST_F(AnimatorTest, ParametersAndTriggersChooseTheState) {
  Start(R"({
    "start": "Idle",
    "states": { "Idle": { "length": 1 }, "Left": { "length": 1 }, "Hit": { "length": 0.1, "then": "Idle" } },
    "rules": [ { "when": { "DIRECTION": 1, "STATE": 2 }, "play": "Left" },
               { "when": "Hit", "in": "Idle", "play": "Hit" } ]
  })");
  animator.Set("DIRECTION", 1);
  EXPECT_TRUE(animator.IsInState("Idle"));
  animator.Set("STATE", 2);
  EXPECT_TRUE(animator.IsInState("Left"));
  animator.Trigger("Hit");
  EXPECT_TRUE(animator.IsInState("Left")) << "the rule applies only in the idle state";

  animator.Set("Hit", 0);
  animator.Set("STATE", 0);
  animator.Play("Idle");
  animator.Trigger("Hit");
  EXPECT_TRUE(animator.IsInState("Hit"));
  EXPECT_EQ(animator.Get("Hit"), 0) << "the rule must reset the trigger";
  Advance(0.1);
  EXPECT_TRUE(animator.IsInState("Idle"));
}

TEST_F(AnimatorTest, PlaysOnlyWhileItsNodeIsActive) {
  Start(R"({
    "start": "Idle",
    "states": {
      "Idle": { "length": 1 },
      "Vanish": { "length": 0.1, "events": [[0.05, "AnimatorListener.Hide"], [0.05, "never"]] },
      "Walk": { "parts": { "Body": { "at": [[0, [0, 0]], [0.2, [2, 0]]] } }, "events": [[0, "begin"]] }
    }
  })");
  animator.Play("Vanish");
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "") << "the first event deactivates the node";
  animator.Play("Walk");
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "") << "a state must not play while the node is off";

  node.SetActive(true);
  Advance(0.1);
  EXPECT_EQ(TakeRecorded(), "begin ");
  node.SetActive(false);
  node.SetActive(true);
  EXPECT_TRUE(animator.IsInState("Idle"));
  EXPECT_EQ(body.Position().x, 1);
}

TEST(Clips, SwitchNodesOnAndOffExactlyAtTheKeys) {
  const ClipSet set =
      ClipSet::FromText(R"({"states":{"A":{"parts":{"B":{"active":[[0,false],[1,true]]}}}}})");
  const Clip::Track& track = set.States[0].Tracks[0];
  EXPECT_EQ(track.ValueAt(0.9f).x, 0);
  EXPECT_EQ(track.ValueAt(1).x, 1);
}

TEST(Clips, RejectInvalidFiles) {
  const struct {
    const char *Mistake, *Text;
  } cases[] = {
      {"unknown property", R"({"states":{"A":{"parts":{"B":{"ta":[[0,1]]}},"length":1}}})"},
      {"keys in the wrong order", R"({"states":{"A":{"parts":{"B":{"at":[[1,[0,0]],[0,[0,0]]]}}}}})"},
      {"no length", R"({"states":{"A":{}}})"},
      {"unknown next state", R"({"states":{"A":{"length":1,"then":"B"}}})"},
      {"unknown start state", R"({"start":"A"})"},
      {"rule without a state to play", R"({"states":{"A":{"length":1}},"rules":[{"when":"Hit"}]})"},
  };
  for (const auto& [mistake, text] : cases) EXPECT_THROW(ClipSet::FromText(text), ValueError) << mistake;
}

}  // namespace
}  // namespace engine
