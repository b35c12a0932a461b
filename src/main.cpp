// Reads the options and plays.
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string_view>

#include "app/game_run.h"
#include "engine/application.h"
#include "engine/guard.h"

namespace {

constexpr const char* usage =
    "brisklet [--size 540x960] [--headless SECONDS] [--data FOLDER]\n"
    "  --size      the window's width and height: any shape of a phone or a tablet\n"
    "  --headless  plays that long without a screen and without sound, then ends\n"
    "  --data      keeps the player's data there\n";

// Tells whether the option is known and its value fits.
bool Read(std::string_view option, const char* value, engine::Application::Options& options) {
  char rest = 0;
  if (option == "--size") {
    engine::PixelSize& size = options.Size;
    return std::sscanf(value, "%dx%d%c", &size.Width, &size.Height, &rest) == 2 && size.Width > 0 &&
           size.Height > 0;
  }
  if (option == "--headless") {
    options.Screen = false;
    return std::sscanf(value, "%lf%c", &options.Seconds, &rest) == 1 && options.Seconds > 0;
  }
  if (option == "--data") {
    options.DataFolder = value;
    return *value != 0;
  }
  return false;
}

}  // namespace

int main(int count, char** arguments) {
  engine::Application::Options options;
  options.Title = "Brisklet";
  for (int i = 1; i < count; i += 2) {
    if (i + 1 < count && Read(arguments[i], arguments[i + 1], options)) continue;
    std::fputs(usage, stderr);
    return EXIT_FAILURE;
  }
  try {
    engine::Application application(options);
    const game::GameRun run;
    engine::Loop::Instance()->LoadScene("InitialScene");
    application.Run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "brisklet: %s\n", error.what());
    return EXIT_FAILURE;
  }
  return engine::ReportedFailures() == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}
