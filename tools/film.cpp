// Plays by a script of taps and takes pictures: film LEVEL FOLDER SIZE EVERY COUNT TAP@STEP …
//
// LEVEL 0 starts the game as a player does who has won so many levels as the environment variable LEVELS_WON
// says. LEVEL can also be the file of a drawing, which may lack what nobody could play without. Boosters are
// there in plenty. A picture is taken every so many steps, so many in all; EVERY may say from which step on
// ("2@240"). TAP is a cell of the board ("3,4") or a place of the screen in per cent from the lower left
// ("50%20"); STEP the game step, counted from when the board stands, or from the start.
// Taps that hit nothing are told, and those on a cell that something in front takes, like the banner with the
// goals.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/game_run.h"
#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/level_record.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/booster_catalogue.h"
#include "data/level_helper.h"
#include "engine/camera.h"
#include "engine/chance.h"
#include "engine/collider.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/read_file.h"
#include "engine/touch.h"
#include "items/item.h"
#include "levels/level_drawing.h"
#include "play/tutorial_manager.h"
#include "ui/dialog.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button_listener.h"
#include "wire/codec.h"

using namespace engine;

namespace {

struct Tap {
  Vec2 Place;
  bool OnBoard;
  int Step;

  // In pixels of the window; none outside of the board.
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
  if (std::sscanf(text, "%f%c%f@%d", &tap.Place.x, &sign, &tap.Place.y, &tap.Step) != 4) {
    std::fprintf(stderr, "a tap is written 3,4@60 or 50%%20@60\n");
    std::exit(1);
  }
  tap.OnBoard = sign == ',';
  return tap;
}

// Or beside a dialog, which closes it.
bool IsOnButton(Vec2 pixels) {
  using Buttons = game::SpriteButtonListener;
  const Buttons* buttons = Buttons::Instance();
  if (!buttons) return false;
  const Vec2 place = buttons->Host().Get<Camera>()->ToWorld(pixels);
  const game::Dialog* dialog = game::DialogManager::Instance()->GetActiveDialog();
  if (dialog && dialog->CanCloseOnBlackPanelTouch() && !dialog->DialogBounds.Contains(place)) return true;
  const bool inFront =
      game::DialogManager::AreThereActiveDialogs() || game::TutorialManager::TutorialActive();
  const std::string_view tag = inFront ? Buttons::SpriteButtonDialogTag : Buttons::SpriteButtonTag;
  const Box* box = Box::At(place, {tag, ""});
  return box && box->Host().Tag == tag;
}

// A group or a special piece, or any cell while a booster is chosen.
bool IsOnBoard(Vec2 pixels) {
  const auto* boosters = game::BoosterTapListener::Instance();
  const auto* taps = game::TapListener::Instance();
  if (!taps || game::DialogManager::AreThereActiveDialogs()) return false;
  if (boosters && boosters->Host().Active()) return boosters->GetTouchedCell(pixels);
  game::Cell* cell = taps->BlockRequests.Held() ? nullptr : taps->GetTouchedCell(pixels);
  if (!cell || cell->HasCellItem() || !cell->HasItem() || !cell->CurrentItem()->CanBeTapped()) return false;
  const auto group = cell->CurrentGrid->GetMatch(cell);
  return group && (group->CanMatchExplode || cell->CurrentItem()->IsSpecialItem());
}

void Perform(const Tap& tap) {
  const std::optional<Vec2> place = tap.Pixels();
  const bool isOnButton = place && IsOnButton(*place), isOnBoard = place && IsOnBoard(*place);
  if (!isOnButton && !isOnBoard)
    std::fprintf(stderr, "the tap of step %d hits nothing\n", tap.Step);
  else if (tap.OnBoard && !isOnBoard)
    std::fprintf(stderr, "the tap of step %d doesn't reach the board: something is in front of it\n",
                 tap.Step);
  if (!place) return;
  Input::Instance().Report(0, TouchPhase::Began, *place);
  Input::Instance().Report(0, TouchPhase::Ended, *place);
}

// No tutorial belongs to the number that it is played by.
game::Attempt StoreDrawing(const std::filesystem::path& path) {
  constexpr int levelNo = 30;
  game::LevelMetaData level = game::ReadDrawing(engine::ReadFile(path).value()).Level;
  level.Name = path.stem();
  Files& files = Files::Current();
  files.Write(files.DataFolder() / game::OnlineLevelsFolder / "film", wire::WriteWithLength(level));
  return {.LevelNo = levelNo, .File = "film"};
}

}  // namespace

int main(int count, char** arguments) try {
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
  for (const game::BoosterKind& booster : game::BoosterKinds())
    run.Data->Inventory.SetItemAmount(booster.Type, 5, false, false);
  const bool isDrawing = std::filesystem::exists(arguments[1]);
  const auto number = ToNumber<int>(arguments[1]);
  if (!isDrawing && !number) return std::fprintf(stderr, "there is no drawing %s\n", arguments[1]), 1;
  const game::Attempt attempt = isDrawing ? StoreDrawing(arguments[1]) : game::Attempt{.LevelNo = *number};
  const int level = attempt.LevelNo;
  game::LevelBuilder::Opened = attempt;
  loop.LoadScene(level ? "GamePlayScene" : "InitialScene");
  constexpr int patience = 600;
  for (int i = 0; level && !*game::LevelBuilder::BackgroundAssetsLoaded; ++i) {
    if (i == patience) return std::fprintf(stderr, "the level can't be loaded\n"), 1;
    loop.Step(false);
  }
  for (int step = 0, taken = 0; taken < pictures; ++step) {
    for (const Tap& tap : taps)
      if (tap.Step == step) Perform(tap);
    Input::Instance().BeginFrame();
    loop.Step(false);
    if (step < first || (step - first) % every) continue;
    painter.Draw();
    char name[32];
    std::snprintf(name, sizeof name, "/%03d.png", taken++);
    if (!renderer->Read().SavePng(folder + name)) return 1;
  }
} catch (const game::DrawingError& error) {
  return std::fprintf(stderr, "%s\n", error.In(arguments[1]).c_str()), 1;
}
