// A resized window must look like one that was opened at the new size.
#include <gtest/gtest.h>

#include <map>

#include "board/level.h"
#include "board/level_builder.h"
#include "engine/camera.h"
#include "play/settings_panel.h"
#include "play/shake_animation.h"
#include "shell/config_service.h"
#include "support/board_fixture.h"
#include "support/map_fixture.h"

namespace game {
namespace {

using Positions = std::map<std::string, engine::Vec3>;

void CollectPositions(const engine::Node& node, const std::string& path, Positions& positions) {
  if (!node.ActiveSelf()) return;
  positions[path] = node.WorldPosition();
  std::map<std::string, int> names;
  node.ForEachChild([&](const engine::Node& child) {
    CollectPositions(child, path + "/" + child.Name + std::to_string(names[child.Name]++), positions);
  });
}

struct TurnedWindow : testing::Test {
  ~TurnedWindow() override { engine::Camera::SetWindowSize({1080, 1920}); }

  // Checks that a resized window shows the same layout as one that was opened at the new size. `look(first,
  // second, extraFrames)` has to open a scene at the first size, resize the window to the second one, let the
  // animations end, run `extraFrames` more frames, and return the positions of all nodes. Nodes that move
  // during the extra frames are ignored.
  template <class Look>
  static void ExpectSameLayout(Look look) {
    constexpr engine::PixelSize phone{1080, 2400}, tablet{1536, 2048};
    for (const auto& [before, after] : {std::pair(phone, tablet), {tablet, phone}}) {
      constexpr int aWhile = 37;  // frames in which everything moves that never rests
      const Positions fresh = look(after, after, 0), later = look(after, after, aWhile),
                      turned = look(before, after, 0);
      const auto isAt = [](const Positions& positions, const auto& entry) {
        const auto found = positions.find(entry.first);
        return found != positions.end() && engine::Length(found->second - entry.second) < 0.03f;
      };
      for (const auto& entry : fresh)
        if (isAt(later, entry))
          EXPECT_TRUE(isAt(turned, entry)) << entry.first << " at width " << after.Width;
    }
  }
};

TEST_F(TurnedWindow, ShowsThePagesOfTheMapAsBefore) {
  for (const int page : {-1, 0, 1, 2})
    ExpectSameLayout([&](engine::PixelSize first, engine::PixelSize second, int extraFrames) {
      engine::Camera::SetWindowSize(first);
      MapFixture map({.LevelsWon = 30, .Stars = 12});
      map.StepUntilSettled();
      map.Pages().SlideToPosition(page);
      map.Step(90);  // until the page has slid in
      engine::Camera::SetWindowSize(second);
      map.Step(120 + extraFrames);
      Positions positions;
      CollectPositions(map.Manager().Host().Root(), "", positions);
      return positions;
    });
}

TEST_F(TurnedWindow, ShowsTheBoardAsBefore) {
  ExpectSameLayout([](engine::PixelSize first, engine::PixelSize second, int extraFrames) {
    engine::Camera::SetWindowSize(first);
    BoardFixture bench({.Board = "y y r r b b\nr r b b y y\ny y r r b b\nr r b b y y", .LevelNo = 30});
    bench.Step(260);  // until the banner with the goals has disappeared
    engine::Camera::SetWindowSize(second);
    bench.Step(120 + extraFrames);
    Positions positions;
    CollectPositions(bench.Level().Host().Root(), "", positions);
    return positions;
  });
}

// Resizes the window while the panels shake and the settings close. The simulated phone has a notch.
TEST_F(TurnedWindow, ShowsALevelWithAnimationsAsBefore) {
  ExpectSameLayout([](engine::PixelSize first, engine::PixelSize second, int extraFrames) {
    ConfigService::ScreenOffsetYFactor = 0.04f;
    engine::Camera::SetWindowSize(first);
    BoardFixture bench({.Board = "y y y y y y y\nr r b b r r b", .LevelNo = 30});
    SettingsPanel& settings = *SettingsPanel::Instance();
    settings.SettingsClicked();
    bench.Step(100);  // until the settings have opened
    settings.SettingsClicked();
    for (const auto& panel : LevelBuilder::Instance()->ShakePanels)
      ShakeAnimation::Shake(*panel, 0.2f, 0.3f, 0.3f, ShakeAnimation::Direction::XY);
    bench.Step(10);
    engine::Camera::SetWindowSize(second);
    bench.Step(100);
    bench.Tap(0, 1);
    bench.StepUntilSettled();
    settings.SettingsClicked();
    bench.Step(100 + extraFrames);
    Positions positions;
    CollectPositions(bench.Level().Host().Root(), "", positions);
    return positions;
  });
}

}  // namespace
}  // namespace game
