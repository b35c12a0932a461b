// What players hear and see during typical moves, and when.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <sstream>
#include <string>
#include <vector>

#include "board/fall_manager.h"
#include "board/level.h"
#include "engine/format.h"
#include "support/board_fixture.h"
#include "support/recording_sound.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

// The course of a move as text: seconds after the tap, each followed by the name of a sound, "landed" (the
// last falling piece has landed) or the number of pieces that the goals still need ("goals:3").
struct Moment {
  float Seconds;
  std::string What;
};
std::vector<Moment> Read(const std::string& course) {
  std::istringstream words(course);
  std::vector<Moment> moments;
  for (Moment next; words >> next.Seconds >> next.What;) moments.push_back(next);
  return moments;
}

// Whether the same things happen at nearly the same time. Leaves room for tuning a speed or a delay by some
// per cent.
bool IsAlike(const std::string& course, const std::string& expected) {
  std::vector<Moment> moments[] = {Read(course), Read(expected)};
  for (auto& list : moments) std::ranges::stable_sort(list, {}, &Moment::What);
  return std::ranges::equal(moments[0], moments[1], [](const Moment& a, const Moment& b) {
    return a.What == b.What && std::abs(a.Seconds - b.Seconds) < 0.03f + 0.1f * b.Seconds;
  });
}

int CountGoals(const Level& level) {
  int count = 0;
  for (const Goal& goal : level.Goals) count += goal.Count;
  return count;
}

// Taps a cell, and returns what happens until the board has settled or the win dialog opens.
std::string PlayMove(const BoardFixture::Setup& setup, int x, int y) {
  support::RecordingSound sound;
  BoardFixture bench(setup);
  engine::Node::Make("AudioManager").Add<AudioManager>();
  bench.Step();
  std::string course;
  const uint64_t start = engine::Loop::CurrentFrame();
  const auto add = [&](const std::string& what) {
    course += engine::Format("{0:0.00} {1}  ", float(engine::Loop::CurrentFrame() - start) / 60, what);
  };
  const Level& level = bench.Level();
  constexpr int minSettledFrames = 20;  // the last sounds may follow when the board has already settled
  int goals = CountGoals(level), settledFrames = 0;
  bool isFalling = false;
  bench.Tap(x, y);
  EXPECT_TRUE(bench.StepUntil([&] {
    std::istringstream sounds(sound.Log());
    for (std::string name; sounds >> name;)
      if (!name.starts_with("stop")) add(name.substr(0, name.find('@')));
    const bool wasFalling = isFalling;
    isFalling = FallManager::AreThereFallingItems();
    if (wasFalling && !isFalling) add("landed");
    const int oldGoals = goals;
    goals = CountGoals(level);
    if (goals != oldGoals) add("goals:" + std::to_string(goals));
    settledFrames = bench.IsSettled() ? settledFrames + 1 : 0;
    return level.LevelWon() ? level.Phase() == LevelPhase::WinDialogShown : settledFrames > minSettledFrames;
  }));
  return course;
}

TEST(CourseOfMoves, HasTheRightSoundsAndPace) {
  const struct {
    const char* Name;
    BoardFixture::Setup Level;
    struct {
      int X, Y;
    } Tap;
    const char* Course;
  } moves[] = {
      {"cubes fly to their goal, and another one falls four cells",
       {.Board = "b y\nr y\nr g\nr g\nr g", .Goals = {{"redcubegoal", 4}, {"duckgoal", 1}}},
       {0, 0},
       "0.03 classic_explode_1  0.40 landed  0.77 goals:4  0.93 goals:3  1.08 goals:2  1.25 goals:1  "
       "1.27 ui_goal_complete"},
      {"five cubes merge into a rocket",
       {.Board = "g g b b\ny y y y\nb g y b"},
       {0, 1},
       "0.03 item_special_create  0.58 landed"},
      {"a rocket hits a crate on each side",
       {.Board = "c1 g RH y b g c1\ng g b b y y g"},
       {2, 1},
       "0.03 item_special_rocket  0.13 item_crate_1  0.27 item_crate_1"},
      {"a rocket and a bomb merge",
       {.Board = "g g b b g\nc1 y y b g\ng b RH BO b\ny b b g g\ny y b g g"},
       {2, 2},
       "0.03 combo_merge  0.35 combo_rocket_bomb_spin  1.43 combo_rocket_bomb_explode  1.63 item_crate_1  "
       "2.17 landed"},
      {"a duck reaches the bottom and flies to its goal",
       {.Board = "d1 g g\ny b g\ny y b", .Goals = {{"duckgoal", 2}}},
       {0, 1},
       "0.03 classic_explode_1  0.28 landed  0.30 duck  0.72 classic_explode_4  1.18 goals:1"},
      {"the level is won with two moves left",
       {.Board = "b r r y", .Moves = 3, .Goals = {{"redcubegoal", 2}}},
       {1, 0},
       "0.03 classic_explode_1  0.68 goals:1  0.72 goals:0  0.73 ui_goal_complete  1.23 stinger_logo  "
       "1.28 remaining_throw  1.48 remaining_throw  2.05 remaining_place  2.15 remaining_place  "
       "3.05 item_special_rocket  3.10 item_special_rocket  3.35 stinger_celebration  3.75 firework_up_1  "
       "4.08 firework_up_2  4.47 firework_explode_1  4.80 firework_explode_1  5.13 firework_explode_1  "
       "8.67 stinger_level_complete"},
  };
  for (const auto& move : moves) {
    const std::string course = PlayMove(move.Level, move.Tap.X, move.Tap.Y);
    EXPECT_TRUE(IsAlike(course, move.Course)) << move.Name << " takes another course:\n" << course;
  }
}

}  // namespace
}  // namespace game
