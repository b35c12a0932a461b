// Animation clips: movement of the parts, events, and transitions between states.
#include "engine/animator.h"

#include <gtest/gtest.h>

#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/sprite.h"

namespace engine {
namespace {

std::string recorded;

class Listener : public Component {
 public:
  void Describe(Fields& fields) override {
    fields.Action("Clap", [this] {
      recorded += "clap@" + std::to_string(int(Host().Child(0).Position().x * 10)) + " ";
    });
    fields.Action("Hide", [this] { Host().SetActive(false); });
  }
};
const Register<Listener> registered{"AnimatorListener"};

constexpr const char* clips = R"({
  "start": "Idle",
  "states": {
    "Idle": { "length": 1, "loops": true, "parts": { "Body": { "scale": [[0, 1], [0.5, [2, 1]], [1, 1]] } } },
    "Walk": {
      "parts": { "Body": { "at": [[0, [0, 0]], [0.2, [2, 0], "Linear"]], "alpha": [[0, 0.5]],
                           "picture": [[0, "effects/star"], [0.1, "effects/ring"]] } },
      "events": [[0.1, "AnimatorListener.Clap"], [0, "begin"], [0.2, "end", "value"]], "then": "Rest"
    },
    "Round": { "length": 0.1, "loops": true, "events": [[0, "0"], [0.05, "1"], [0.1, "2"]] },
    "Rest": { "length": 0.1, "events": [[0.05, "rested"]] },
    "Left": { "length": 0.1 }, "Hit": { "length": 0.1, "then": "Idle" },
    "Gone": { "length": 0.1, "events": [[0.05, "AnimatorListener.Hide"], [0.05, "never"]] }
  },
  "rules": [ { "when": { "DIRECTION": 1, "STATE": 2 }, "play": "Left" }, { "when": "Hit", "in": "Idle", "play": "Hit" } ]
})";

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    recorded.clear();
    node.Add<Listener>();
    body.SetPosition(Vec3(1, 1, 0));
    body.Add<Sprite>().Color = {1, 0, 0, 1};
    animator.Clips = &set;
    animator.EventRaised.Subscribe(
        [](const Clip::Event& event) { recorded += event.Name + event.Value + " "; });
    animator.Completed.Subscribe([](const Clip& clip) { recorded += "/" + clip.Name + " "; });
    node.SetActive(true);
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) loop.Step();
  }
  std::string TakeRecorded() { return std::exchange(recorded, {}); }

  static Node& MakeInactive() {
    Node& node = Node::Make("node");
    node.SetActive(false);
    return node;
  }

  Loop loop;
  ClipSet set = ClipSet::FromText(clips);
  Node& node = MakeInactive();
  Node& body = Node::Make("Body", &node);
  Animator& animator = node.Add<Animator>();
};

TEST_F(AnimatorTest, MovesPartsAndResetsThemInTheNextState) {
  Sprite& sprite = *body.Get<Sprite>();
  Steps(30);
  EXPECT_NEAR(body.Scale().x, 2, 1e-2);
  animator.Play("Walk");
  EXPECT_EQ(body.Scale().x, 1) << "a new state must reset the changes of the last one";
  EXPECT_EQ(sprite.Color.A, 0.5f);
  Steps(6);
  EXPECT_NEAR(body.Position().x, 2, 1e-2);
  EXPECT_EQ(sprite.Picture.Name(), "effects/ring");
  Steps(12);
  EXPECT_EQ(body.Position().x, 1);
  EXPECT_EQ(sprite.Color.A, 1);
  EXPECT_FALSE(animator.IsPlaying());
  EXPECT_TRUE(animator.IsInState("Rest"));
  EXPECT_EQ(animator.FindPart("Body"), &body);
}

TEST_F(AnimatorTest, EventsHappenOnceAndInOrderAtAnySpeed) {
  const std::string expected = "begin clap@20 AnimatorListener.Clap endvalue /Walk rested /Rest ";
  Steps(1);
  for (float speed : {1.0f, 0.3f, 7.0f, 100.0f}) {
    animator.Speed = speed;
    animator.Play("Walk");
    EXPECT_EQ(TakeRecorded(), "");
    Steps(int(std::ceil(18 / speed)));
    EXPECT_EQ(TakeRecorded(), expected) << speed;
  }
  animator.Speed = 1;
  animator.Play("Round");
  Steps(12);
  EXPECT_EQ(TakeRecorded(), "0 1 2 /Round 0 1 2 /Round 0 ");
  animator.Play("Round", 0.7f);
  Steps(2);
  EXPECT_EQ(TakeRecorded(), "2 /Round 0 ");
  animator.Play("Walk", 1);
  Steps(1);
  EXPECT_EQ(TakeRecorded(), "/Walk ");
}

TEST_F(AnimatorTest, ParametersAndTriggersChooseTheState) {
  Steps(1);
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
  EXPECT_EQ(animator.Get("Hit"), 0);
  Steps(6);
  EXPECT_TRUE(animator.IsInState("Idle"));
}

TEST_F(AnimatorTest, PlaysOnlyWhileItsNodeIsActive) {
  Steps(1);
  animator.Play("Gone");
  Steps(6);
  EXPECT_EQ(TakeRecorded(), "");
  animator.Play("Walk");
  Steps(6);
  EXPECT_EQ(TakeRecorded(), "") << "a state must not play while the node is off";
  node.SetActive(true);
  Steps(1);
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
  for (const char* wrong : {R"({"states":{"A":{"parts":{"B":{"ta":[[0,1]]}},"length":1}}})",
                            R"({"states":{"A":{}}})", R"({"states":{"A":{"length":1,"then":"B"}}})",
                            R"({"start":"A"})", R"({"states":{"A":{"length":1}},"rules":[{"when":"Hit"}]})",
                            R"({"states":{"A":{"parts":{"B":{"at":[[1,[0,0]],[0,[0,0]]]}}}}})"})
    EXPECT_THROW(ClipSet::FromText(wrong), ValueError) << wrong;
}

}  // namespace
}  // namespace engine
