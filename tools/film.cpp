// Plays a level by a script of taps and takes pictures: film LEVEL FOLDER SIZE EVERY COUNT X,Y@STEP …
//
// A picture every so many steps, so many in all. X,Y is a cell; STEP the game step, counted from when the
// board stands.
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/player_data.h"
#include "engine/camera.h"
#include "engine/chance.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/touch.h"

using namespace engine;

int main(int count, char** arguments) {
  if (count < 6) return std::fprintf(stderr, "film LEVEL FOLDER SIZE EVERY COUNT X,Y@STEP …\n"), 1;
  PixelSize size;
  std::sscanf(arguments[3], "%dx%d", &size.Width, &size.Height);
  const int every = std::atoi(arguments[4]), pictures = std::atoi(arguments[5]);
  struct Tap {
    int X, Y, Step;
  };
  std::vector<Tap> taps;
  for (int i = 6; i < count; ++i) {
    Tap tap{};
    std::sscanf(arguments[i], "%d,%d@%d", &tap.X, &tap.Y, &tap.Step);
    taps.push_back(tap);
  }
  const auto renderer = Renderer::ForPictures(size);
  MemoryFiles files;
  Loop loop;
  game::PlayerData data;
  Painter painter(*renderer);
  Camera::SetScreen(size);
  Chance::Seed(7);
  game::LevelBuilder::CurrentLevelNo = std::atoi(arguments[1]);
  loop.LoadScene("GamePlayScene");
  while (!*game::LevelBuilder::BackgroundAssetsLoaded) loop.Step(false);
  for (int step = 0, taken = 0; taken < pictures; ++step) {
    for (const Tap& tap : taps) {
      if (tap.Step != step) continue;
      const game::Cell* cell = game::LevelBuilder::ActiveLevel()->CurrentGrid->At(tap.X, tap.Y);
      const Vec2 place =
          game::TapListener::Instance()->TouchCamera->ToScreen(Vec2(cell->GetFrozenPosition()));
      Input::Instance().Report(0, TouchPhase::Began, place);
      Input::Instance().Report(0, TouchPhase::Ended, place);
    }
    Input::Instance().BeginFrame();
    loop.Step(false);
    if (step % every) continue;
    painter.Draw();
    char name[256];
    std::snprintf(name, sizeof name, "%s/%03d.png", arguments[2], taken++);
    if (!renderer->Read().SavePng(name)) return 1;
  }
}
