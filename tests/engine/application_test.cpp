// Number of game steps per second, and reactions to system events.
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/preferences.h"
#include "engine/touch.h"
#include "support/recording_sound.h"
#include "support/temporary_folder.h"

namespace engine {
namespace {

// Result of a run on a simulated display: total number of steps, maximum number of steps per refresh, and
// number of refreshes without a step. The refreshes jitter by one millisecond.
struct PlaybackResult {
  int Steps = 0, MaxStepsPerRefresh = 0, IdleRefreshes = 0;
};
PlaybackResult Play(double refreshRate, int refreshes) {
  PlaybackResult result;
  Pacer pacer(0);
  for (int i = 1; i <= refreshes; ++i) {
    const int steps = pacer.TakeDueSteps(i / refreshRate + (i % 2 ? 0.001 : 0));
    result.Steps += steps;
    result.MaxStepsPerRefresh = std::max(result.MaxStepsPerRefresh, steps);
    result.IdleRefreshes += steps == 0;
  }
  return result;
}

TEST(PacerTest, RunsSixtyStepsASecondOnEveryDisplay) {
  for (double rate : {30.0, 59.94, 60.0, 60.06, 75.0, 120.0, 144.0})
    EXPECT_NEAR(Play(rate, int(rate * 100)).Steps, 6000, 2) << rate;
  // At about 60 Hz, almost every refresh must have exactly one step.
  for (double rate : {59.94, 60.0, 60.06}) {
    const PlaybackResult result = Play(rate, 6000);
    EXPECT_LE(result.IdleRefreshes + std::abs(result.Steps - 6000), 14) << rate;
  }
  EXPECT_EQ(Play(4, 10).Steps, 40) << "at most four steps per refresh, the rest is dropped";
}

class Listener : public Component {
 public:
  std::string Log;
  void OnFrame() override {
    const Touch& touch = Input::Instance().Current();
    if (touch.Phase == TouchPhase::Began)
      Log += "touch " + std::to_string(int(touch.Position.x)) + "," + std::to_string(int(touch.Position.y)) +
             " ";
    if (touch.Phase == TouchPhase::Canceled) Log += "canceled ";
    if (Input::Instance().IsBackPressed()) Log += "back ";
    const Wheel& wheel = Input::Instance().CurrentWheel();
    if (wheel.Notches != 0) Log += "wheel " + std::to_string(int(wheel.Position.y)) + " ";
  }
  void OnPause(bool paused) override { Log += paused ? "pause " : "resume "; }
  void OnQuit() override {
    Log += "quit";
    Preferences::Current().SetString("Log", Log);
  }
};

void Push(SDL_Event event) { SDL_PushEvent(&event); }

TEST(ApplicationTest, HandlesSystemEventsAndCanRunTwiceInOneProcess) {
  const support::TemporaryFolder folder;
  for (int run = 0; run < 2; ++run) {
    Application application(
        {.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path(), .TimeLimit = 0.1});
    EXPECT_EQ(Preferences::Current().HasKey("Log"), run == 1);
    Node::Make("Listener").Add<Listener>();
    SDL_Event down{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 10, .y = 20}};
    Push(down);
    Push({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}}});
    // If SDL 2 runs on top of SDL 3, its queue loses the fractions of wheel events.
    application.HandleEvent(
        {.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = 0.5f, .mouseX = 10, .mouseY = 20}});
    application.Run();
    EXPECT_EQ(Preferences::Current().GetString("Log"), "touch 10,180 back wheel 180 quit");
    EXPECT_EQ(Loop::Instance()->FrameNumber(), 6u);
  }
  Application application({.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path()});
  Listener& listener = Node::Make("Listener").Add<Listener>();
  Push({.type = SDL_APP_WILLENTERBACKGROUND});
  EXPECT_EQ(listener.Log, "pause ") << "iOS may stop the game before it polls the event";
  Push({.type = SDL_APP_DIDENTERFOREGROUND});
  int attempts = 0;
  application.CanResume = [&] {
    if (++attempts == 2) Push({.type = SDL_QUIT});
    return attempts == 2;
  };
  application.Run();
  EXPECT_EQ(listener.Log, "pause resume quit");
  EXPECT_EQ(attempts, 2) << "the first attempt to return was refused";
}

// SDL reports the closed window first, which wakes the game, and then asks it to end.
TEST(ApplicationTest, EndsWhenAMinimisedWindowIsClosed) {
  const support::TemporaryFolder folder;
  Application application({.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path()});
  application.Pause(true);
  Push({.type = SDL_QUIT});
  application.Run();
}

// A virtual display of 1024 × 768 pixels.
struct VirtualDisplay {
  VirtualDisplay() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  }
  ~VirtualDisplay() {
    for (const char* hint : {SDL_HINT_VIDEODRIVER, SDL_HINT_RENDER_DRIVER, SDL_HINT_AUDIODRIVER})
      SDL_ResetHint(hint);
  }
};

TEST(ApplicationTest, FitsTheWindowToTheDisplayAndNoticesANewSizeBeforeDrawing) {
  struct Watcher : Component {
    PixelSize WindowSize, RenderSize;
    void OnFrame() override {
      WindowSize = Camera::WindowSize();
      RenderSize = Application::Instance()->RenderSize();
    }
  };
  const VirtualDisplay display;
  const support::TemporaryFolder folder;
  Application application({.FitsDisplay = true, .DataFolder = folder.Path()});
  const Watcher& watcher = Node::Make("Watcher").Add<Watcher>();
  Loop::Instance()->Step();
  EXPECT_EQ(watcher.WindowSize, (PixelSize{392, 698}));
  application.SetRenderSize({196, 349});
  SDL_Event opened;
  ASSERT_EQ(SDL_PeepEvents(&opened, 1, SDL_PEEKEVENT, SDL_WINDOWEVENT, SDL_WINDOWEVENT), 1);
  SDL_SetWindowSize(SDL_GetWindowFromID(opened.window.windowID), 600, 400);
  Loop::Instance()->Step();
  EXPECT_EQ(watcher.WindowSize, (PixelSize{600, 400}));
  EXPECT_EQ(watcher.RenderSize, (PixelSize{300, 200})) << "the render size must follow the window";
}

TEST(ApplicationTest, ShowsTheSceneInItsWindow) {
  const VirtualDisplay display;
  const support::TemporaryFolder folder;
  Application application({.FitsDisplay = true, .DataFolder = folder.Path()});
  Node::Make("Camera").Add<Camera>().Background = {1, 0, 0, 1};
  Loop::Instance()->Step();
  SDL_Event opened;
  ASSERT_EQ(SDL_PeepEvents(&opened, 1, SDL_PEEKEVENT, SDL_WINDOWEVENT, SDL_WINDOWEVENT), 1);
  const SDL_Surface* shown = SDL_GetWindowSurface(SDL_GetWindowFromID(opened.window.windowID));
  uint8_t red, green, blue;
  SDL_GetRGB(*static_cast<const uint32_t*>(shown->pixels), shown->format, &red, &green, &blue);
  EXPECT_EQ(red, 255);
}

TEST(ApplicationTest, PausesSoundAndTouchesWithGameTime) {
  const support::TemporaryFolder folder;
  Application application({.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path()});
  support::RecordingSound sound;
  const Listener& listener = Node::Make("Listener").Add<Listener>();
  Loop& loop = *Loop::Instance();
  loop.Step();
  loop.PausedStepsLeft = 60;
  loop.Step();
  Input::Instance().ReportTouch(1, TouchPhase::Began, {10, 10});
  loop.Step();
  application.Pause(true);
  application.Pause(false);
  EXPECT_EQ(sound.Log(), "pause") << "an advert still covers the game when the player returns";
  loop.PausedStepsLeft = 0;
  loop.Step();
  EXPECT_EQ(sound.Log(), "resume");
  EXPECT_EQ(listener.Log, "pause resume ");
}

}  // namespace
}  // namespace engine
