// Shows the initial boards of several levels in one picture: level_sheet OUT.png FIRST LAST
//
// The picture has five levels per row, with their goals above the board.
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "app/game_run.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "engine/camera.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "levels/level_record.h"
#include "play/tutorial_manager.h"

using namespace engine;

namespace {

constexpr PixelSize Screen{300, 534};
constexpr int ShownHeight = 415;  // in pixels; everything below the board always looks the same
constexpr int Columns = 5;
constexpr int BannerSteps = 300;  // the goals are shown first

void ShowStart(Loop& loop, int levelNo) {
  Random::Seed(7);
  game::LevelBuilder::OpenedAttempt->LevelNo = levelNo;
  loop.LoadScene("GamePlayScene");
  do loop.Step(false);
  while (!*game::LevelBuilder::BackgroundAssetsLoaded);
  for (int step = 0; step < BannerSteps; ++step) loop.Step(false);
  if (game::TutorialManager::TutorialActive()) game::TutorialManager::Instance()->RemoveSelf();
  loop.Step(false);
}

void Paste(Image& sheet, const Image& picture, int left, int top) {
  for (int y = 0; y < ShownHeight; ++y)
    std::copy_n(picture.At(0, y), picture.Width * 4, sheet.At(left, top + y));
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 4) {
    std::fputs("usage: level_sheet OUT.png FIRST LAST\n", stderr);
    return 2;
  }
  const int first = std::atoi(arguments[2]), levels = std::max(std::atoi(arguments[3]) - first + 1, 1);
  if (const int last = game::CountLevels(); first < 1 || first + levels - 1 > last) {
    std::fprintf(stderr, "there are only levels 1 to %d\n", last);
    return 2;
  }
  const auto renderer = Renderer::CreateOffscreen(Screen);
  if (!renderer) {
    std::fputs("cannot draw without a screen on this machine\n", stderr);
    return 1;
  }
  MemoryFiles files;
  Loop loop;
  game::GameRun run;
  Painter painter(*renderer);
  Camera::SetWindowSize(Screen);
  Image sheet(Columns * Screen.Width, (levels + Columns - 1) / Columns * ShownHeight);
  for (int i = 0; i < levels; ++i) {
    ShowStart(loop, first + i);
    painter.Draw();
    Paste(sheet, renderer->Read(), i % Columns * Screen.Width, i / Columns * ShownHeight);
  }
  if (sheet.SavePng(arguments[1])) return 0;
  std::fprintf(stderr, "cannot write %s\n", arguments[1]);
  return 1;
}
