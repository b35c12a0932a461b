// Number of game steps per second, and reactions to system events.
#include <SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/application.h"
#include "engine/pacer.h"
#include "engine/preferences.h"
#include "engine/touch.h"
#include "support/recording_sound.h"
#include "support/temporary_folder.h"

namespace engine {
namespace {

struct PlaybackResult {
  int Steps = 0;
  int RefreshesWithOneStep = 0;
};
// Runs the game on a simulated display, whose refreshes jitter by one millisecond.
PlaybackResult Play(double refreshRate, int refreshes) {
  PlaybackResult result;
  Pacer pacer(0);
  for (int i = 1; i <= refreshes; ++i) {
    const int steps = pacer.TakeDueSteps(i / refreshRate + (i % 2 ? 0.001 : 0));
    result.Steps += steps;
    result.RefreshesWithOneStep += steps == 1;
  }
  return result;
}

TEST(PacerTest, RunsSixtyStepsASecondOnEveryDisplay) {
  constexpr int seconds = 100;
  for (double rate : {30.0, 59.94, 60.0, 60.06, 75.0, 120.0, 144.0})
    EXPECT_NEAR(Play(rate, int(rate * seconds)).Steps, 60 * seconds, 2) << rate;
}

TEST(PacerTest, RunsOneStepPerRefreshAtAboutSixtyHertz) {
  for (double rate : {59.94, 60.0, 60.06})
    EXPECT_GE(Play(rate, 6000).RefreshesWithOneStep, 6000 - 10) << rate;
}

TEST(PacerTest, RunsAtMostFourStepsPerRefresh) { EXPECT_EQ(Play(4, 10).Steps, 4 * 10); }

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
  constexpr double timeLimit = 0.1;
  for (int run = 0; run < 2; ++run) {
    Application application(
        {.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path(), .TimeLimit = timeLimit});
    EXPECT_EQ(Preferences::Current().HasKey("Log"), run == 1) << "the first run saves it when it quits";
    Node::Make("Listener").Add<Listener>();
    // The system counts y from the top of the window, the game from the bottom.
    SDL_Event down{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 10, .y = 20}};
    Push(down);
    Push({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}}});
    // If SDL 2 runs on top of SDL 3, its queue loses the fractions of wheel events.
    application.HandleEvent(
        {.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = 0.5f, .mouseX = 10, .mouseY = 20}});
    application.Run();
    EXPECT_EQ(Preferences::Current().GetString("Log"), "touch 10,180 back wheel 180 quit");
    EXPECT_DOUBLE_EQ(Loop::Instance()->Now(), timeLimit);
  }
}

TEST(ApplicationTest, ReturnsFromTheBackgroundOnceItCan) {
  const support::TemporaryFolder folder;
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

// The player returns while another running game is using the data, and leaves again before that game has
// ended.
TEST(ApplicationTest, StaysInTheBackgroundIfThePlayerLeavesBeforeItCanReturn) {
  const support::TemporaryFolder folder;
  Application application({.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path()});
  const Listener& listener = Node::Make("Listener").Add<Listener>();
  application.Pause(true);
  int attempts = 0;
  application.CanResume = [&] { return ++attempts > 1; };
  std::thread player([] {
    SDL_Delay(100);  // by then, the game is asleep
    Push({.type = SDL_APP_DIDENTERFOREGROUND});
    SDL_Delay(100);  // by then, the game is waiting for its second attempt
    Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    Push({.type = SDL_QUIT});
  });
  application.Run();
  player.join();
  EXPECT_EQ(listener.Log, "pause quit");
}

// SDL reports the closed window first, which wakes the game, and then asks it to end.
TEST(ApplicationTest, EndsWhenAMinimisedWindowIsClosed) {
  const support::TemporaryFolder folder;
  Application application({.Size = {100, 200}, .HasScreen = false, .DataFolder = folder.Path()});
  const Listener& listener = Node::Make("Listener").Add<Listener>();
  application.Pause(true);
  Push({.type = SDL_QUIT});
  application.Run();
  EXPECT_EQ(listener.Log, "pause quit");
}

// A virtual display.
struct VirtualDisplay {
  static constexpr PixelSize Size{1024, 768};  // set by SDL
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

// Returns the window that an application has just opened.
SDL_Window* FindWindow() {
  SDL_Event opened;
  if (SDL_PeepEvents(&opened, 1, SDL_PEEKEVENT, SDL_WINDOWEVENT, SDL_WINDOWEVENT) != 1) return nullptr;
  return SDL_GetWindowFromID(opened.window.windowID);
}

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
  Application application({.Size = {540, 960}, .FitsDisplay = true, .DataFolder = folder.Path()});
  const Watcher& watcher = Node::Make("Watcher").Add<Watcher>();
  Loop::Instance()->Step();
  const PixelSize fitted = watcher.WindowSize;
  EXPECT_NEAR(float(fitted.Width) / float(fitted.Height), 540.0f / 960, 0.01f);
  EXPECT_LT(fitted.Height, display.Size.Height) << "there must be room for the system's bars";
  EXPECT_GT(fitted.Height, display.Size.Height * 0.85f);

  application.SetRenderSize({fitted.Width / 2, fitted.Height / 2});
  SDL_SetWindowSize(FindWindow(), 600, 400);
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
  const SDL_Surface* shown = SDL_GetWindowSurface(FindWindow());
  ASSERT_TRUE(shown);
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
  loop.PausedStepsLeft = 60;  // an advert opens
  loop.Step();
  Input::Instance().ReportTouch(1, TouchPhase::Began, {10, 10});
  loop.Step();
  application.Pause(true);
  application.Pause(false);
  EXPECT_EQ(sound.Log(), "pause") << "an advert still covers the game when the player returns";
  loop.PausedStepsLeft = 0;  // the advert closes
  loop.Step();
  EXPECT_EQ(sound.Log(), "resume");
  EXPECT_EQ(listener.Log, "pause resume ");
}

}  // namespace
}  // namespace engine
