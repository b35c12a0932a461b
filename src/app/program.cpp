#include "app/program.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <optional>
#include <string_view>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "app/game_run.h"
#include "app/trial.h"
#include "engine/application.h"
#include "engine/guard.h"
#include "engine/text_breaks.h"
#include "shell/config_service.h"

namespace game {
namespace {

constexpr const char* usage =
    "brisklet [--size 540x960] [--notch 40x20] [--headless SECONDS] [--data FOLDER] [--trial FILE]\n"
    "  --size      width and height of the window, in any shape that phones or tablets have\n"
    "  --notch     height in pixels that the phone covers at the top and at the bottom\n"
    "  --headless  runs for that many seconds without screen or sound\n"
    "  --data      folder for the player's data\n"
    "  --trial     uses the servers, keys and account in this file (see src/app/trial.h)\n";

struct Options : engine::Application::Options {
  int NotchTop = 0, NotchBottom = 0;  // heights of the covered areas, in pixels
  std::string TrialSettingsFile;
};

// Makes the allocator return the memory of pictures to the system after they were uploaded to the graphics
// card. By default it would keep that memory.
void ConfigureAllocator() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
#endif
}

// Ends the game normally when its terminal is closed, by raising the signal that SDL handles. If the game was
// started with nohup, it keeps running.
void HandleClosedTerminal() {
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// Reads two numbers, such as "540x960". Returns false if the text has another format.
bool ReadPair(const char* text, int& first, int& second) {
  char rest = 0;  // only read if something follows the numbers
  return std::sscanf(text, "%dx%d%c", &first, &second, &rest) == 2;
}

bool ReadNumber(const char* text, double& number) {
  char rest = 0;
  return std::sscanf(text, "%lf%c", &number, &rest) == 1;
}

// Returns whether the option is known and its value is valid.
bool ReadOption(std::string_view option, const char* value, Options& options) {
  if (option == "--size") {
    engine::PixelSize& size = options.Size;
    options.FitsDisplay = false;
    return ReadPair(value, size.Width, size.Height) && size.Width > 0 && size.Height > 0;
  }
  if (option == "--notch") {
    int &top = options.NotchTop, &bottom = options.NotchBottom;
    return ReadPair(value, top, bottom) && top >= 0 && bottom >= 0;
  }
  if (option == "--headless") {
    options.HasScreen = false;
    return ReadNumber(value, options.TimeLimit) && options.TimeLimit > 0;
  }
  if (option == "--data") {
    options.DataFolder = value;
    return *value != 0;
  }
  if (option == "--trial") {
    options.TrialSettingsFile = value;
    return *value != 0;
  }
  return false;
}

void RunGame(Options options, const Platform& platform, const SimulatedEnvironment& environment) {
  engine::FindBreaks<UBRK_LINE>({});  // throws if ICU's data is missing: no text could be shown
  std::optional<Trial> trial;
  if (!options.TrialSettingsFile.empty()) {
    trial.emplace(options.TrialSettingsFile);
    options.Certificates = trial->Certificates;
    if (options.DataFolder.empty()) options.DataFolder = trial->DataFolder;
  }
  engine::Application application(options);
  const std::shared_ptr<void> simulation =
      environment.StartSimulation ? environment.StartSimulation() : nullptr;
  const GameRun run(platform);
  const auto height = float(engine::Camera::WindowSize().Height);
  ConfigService::ScreenOffsetYFactor = float(options.NotchTop) / height;
  ConfigService::BottomOffsetYFactor = float(options.NotchBottom) / height;
  if (trial) trial->Apply();  // changes the player's data, which GameRun has opened
  engine::Loop::Instance()->LoadScene("InitialScene");
  application.Run();
}

}  // namespace

int RunProgram(int count, char** arguments, const Platform& platform,
               const SimulatedEnvironment& environment) {
  ConfigureAllocator();
  HandleClosedTerminal();
  Options options;
  options.Title = "Brisklet";
  options.FitsDisplay = true;
  options.PreloadedPictures = {"loading/splash_screen", "loading/logo"};
  for (int i = 1; i < count; i += 2) {
    const bool hasValue = i + 1 < count;
    if (hasValue && ReadOption(arguments[i], arguments[i + 1], options)) continue;
    if (hasValue && environment.ReadOption && environment.ReadOption(arguments[i], arguments[i + 1]))
      continue;
    std::fputs(usage, stderr);
    std::fputs(environment.Usage, stderr);
    return EXIT_FAILURE;
  }
  try {
    RunGame(options, platform, environment);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "brisklet: %s\n", error.what());
    if (options.HasScreen) engine::Application::ShowMessage(options.Title, error.what());
    return EXIT_FAILURE;
  }
  return engine::ReportedFailureCount() == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace game
