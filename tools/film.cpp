// Plays by a script of taps and takes pictures: film LEVEL FOLDER SIZE EVERY COUNT TAP@STEP …
//
// LEVEL 0 starts the game as a player does who has won so many levels as the environment variable LEVELS_WON
// says. LEVEL can also be the file of a drawing, which may lack what nobody could play without. Boosters are
// there in plenty. A picture is taken every so many steps, so many in all; EVERY may say from which step on
// ("2@240"). TAP is a cell of the board ("3,4") or a place of the screen in per cent from the lower left
// ("50%20"); STEP the game step, counted from when the board stands, or from the start.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/game_run.h"
#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_record.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/level_helper.h"
#include "engine/camera.h"
#include "engine/chance.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/read_file.h"
#include "engine/touch.h"
#include "level_drawing.h"
#include "wire/codec.h"

using namespace engine;

namespace {

struct Tap {
  Vec2 Place;
  bool OnBoard;
  int Step;

  // None outside of the board.
  std::optional<Vec2> Pixels() const {
    const PixelSize size = Camera::Screen();
    if (!OnBoard) return Place * Vec2(size.Width, size.Height) / 100.0f;
    const game::Level* level = game::LevelBuilder::ActiveLevel();
    const game::Cell* cell = level ? level->CurrentGrid->At(int(Place.x), int(Place.y)) : nullptr;
    if (!cell) return std::nullopt;
    return game::TapListener::Instance()->TouchCamera->ToScreen(Vec2(cell->GetFrozenPosition()));
  }
};

Tap ReadTap(const char* text) {
  Tap tap{};
  char sign = 0;
  if (std::sscanf(text, "%f%c%f@%d", &tap.Place.x, &sign, &tap.Place.y, &tap.Step) != 4) std::exit(1);
  tap.OnBoard = sign == ',';
  return tap;
}

// The number to play the drawing by. No tutorial belongs to it.
int StoreDrawing(const std::filesystem::path& path) {
  constexpr int levelNo = 30;
  game::LevelMetaData level = game::ReadDrawing(engine::ReadFile(path).value()).Level;
  level.Name = path.stem();
  Files& files = Files::Current();
  files.Write(files.DataFolder() / game::OnlineLevelsFolder / "film", wire::WriteWithLength(level));
  game::LevelBuilder::CurrentLevelPath = "film";
  return levelNo;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 6) return std::fprintf(stderr, "film LEVEL FOLDER SIZE EVERY COUNT TAP@STEP …\n"), 1;
  const std::string folder = arguments[2];
  std::filesystem::create_directories(folder);
  PixelSize size;
  std::sscanf(arguments[3], "%dx%d", &size.Width, &size.Height);
  int every = 1, first = 0;
  std::sscanf(arguments[4], "%d@%d", &every, &first);
  const int pictures = std::atoi(arguments[5]);
  std::vector<Tap> taps;
  for (int i = 6; i < count; ++i) taps.push_back(ReadTap(arguments[i]));

  const auto renderer = Renderer::ForPictures(size);
  MemoryFiles files;
  Loop loop;
  game::GameRun run;
  Painter painter(*renderer);
  Camera::SetScreen(size);
  Chance::Seed(7);
  const char* won = std::getenv("LEVELS_WON");
  for (int no = 1; won && no <= std::atoi(won); ++no) run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
  for (const auto booster : {game::InventoryItemType::Hammer, game::InventoryItemType::Anvil,
                             game::InventoryItemType::BoxingGlove, game::InventoryItemType::Dice})
    run.Data->Inventory.SetItemAmount(booster, 5, false, false);
  const bool isDrawing = std::filesystem::exists(arguments[1]);
  const int level = isDrawing ? StoreDrawing(arguments[1]) : std::atoi(arguments[1]);
  game::LevelBuilder::CurrentLevelNo = level;
  loop.LoadScene(level ? "GamePlayScene" : "InitialScene");
  while (level && !*game::LevelBuilder::BackgroundAssetsLoaded) loop.Step(false);
  for (int step = 0, taken = 0; taken < pictures; ++step) {
    for (const Tap& tap : taps) {
      if (tap.Step != step) continue;
      const std::optional<Vec2> place = tap.Pixels();
      if (!place) {
        std::fprintf(stderr, "the tap of step %d lies outside of the board\n", step);
        continue;
      }
      Input::Instance().Report(0, TouchPhase::Began, *place);
      Input::Instance().Report(0, TouchPhase::Ended, *place);
    }
    Input::Instance().BeginFrame();
    loop.Step(false);
    if (step < first || (step - first) % every) continue;
    painter.Draw();
    char name[32];
    std::snprintf(name, sizeof name, "/%03d.png", taken++);
    if (!renderer->Read().SavePng(folder + name)) return 1;
  }
}
