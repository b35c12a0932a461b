// Plays a level with scripted taps and takes pictures: film LEVEL FOLDER SIZE EVERY COUNT TAP@STEP …
//
// LEVEL: number of the level, 0 to start the game from the beginning, or the file of a drawing, even if its
// level isn't playable yet.
// EVERY: number of steps between two pictures, optionally with the first step ("2@240").
// COUNT: number of pictures.
// TAP: a cell of the board ("3,4"), or a position on the screen in per cent from the lower left corner
// ("50%20").
// STEP: game step of the tap, counted from when the board is ready or, for LEVEL 0, from the start.
//
// The environment variable LEVELS_WON sets how many levels the player has won. There are plenty of boosters.
// Taps that hit nothing are reported, and so are taps on a cell that something covers, such as the banner
// with the goals.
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
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/booster_catalogue.h"
#include "data/level_helper.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "engine/read_file.h"
#include "engine/touch.h"
#include "items/item.h"
#include "levels/level_drawing.h"
#include "levels/level_record.h"
#include "play/tutorial_manager.h"
#include "ui/dialog.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button_listener.h"
#include "wire/codec.h"

using namespace engine;

namespace {

struct Tap {
  Vec2 Position;
  bool OnBoard;
  int Step;

  // Returns the position in pixels of the window; none if the cell is outside the board.
  std::optional<Vec2> ToPixels() const {
    const PixelSize size = Camera::WindowSize();
    if (!OnBoard) return Position * Vec2(size.Width, size.Height) / 100.0f;
    const game::Level* level = game::LevelBuilder::ActiveLevel();
    const game::Cell* cell = level ? level->CurrentGrid->At(int(Position.x), int(Position.y)) : nullptr;
    if (!cell) return std::nullopt;
    return game::TapListener::Instance()->TouchCamera->ToScreen(Vec2(cell->GetFrozenPosition()));
  }
};

Tap ReadTap(const char* text) {
  Tap tap{};
  char sign = 0;
  if (std::sscanf(text, "%f%c%f@%d", &tap.Position.x, &sign, &tap.Position.y, &tap.Step) != 4) {
    std::fprintf(stderr, "write a tap as 3,4@60 or 50%%20@60\n");
    std::exit(1);
  }
  tap.OnBoard = sign == ',';
  return tap;
}

int Fail(const std::string& message) {
  std::fprintf(stderr, "%s\n", message.c_str());
  return 1;
}

// Whether the tap hits a button, or the area beside a dialog if a tap there closes the dialog.
bool HitsButton(Vec2 pixels) {
  using Buttons = game::SpriteButtonListener;
  const Buttons* buttons = Buttons::Instance();
  if (!buttons) return false;
  const Vec2 position = buttons->Host().Get<Camera>()->ToWorld(pixels);
  const game::Dialog* dialog = game::DialogManager::Instance()->GetActiveDialog();
  if (dialog && dialog->CanCloseOnBlackPanelTouch() && !dialog->DialogBounds.Contains(position)) return true;
  const bool inFront =
      game::DialogManager::AreThereActiveDialogs() || game::TutorialManager::TutorialActive();
  const std::string_view tag = inFront ? Buttons::SpriteButtonDialogTag : Buttons::SpriteButtonTag;
  const BoxCollider* box = BoxCollider::At(position, {tag, ""});
  return box && box->Host().Tag == tag;
}

// Whether the tap hits a group or a special item, or any cell while a booster is selected.
bool HitsPiece(Vec2 pixels) {
  const auto* boosters = game::BoosterTapListener::Instance();
  const auto* taps = game::TapListener::Instance();
  if (!taps || game::DialogManager::AreThereActiveDialogs()) return false;
  if (boosters && boosters->Host().Active()) return boosters->GetTouchedCell(pixels);
  game::Cell* cell = taps->BlockRequests.IsHeld() ? nullptr : taps->GetTouchedCell(pixels);
  if (!cell || cell->HasCellItem() || !cell->HasItem() || !cell->CurrentItem()->CanBeTapped()) return false;
  const auto group = cell->CurrentGrid->GetMatch(cell);
  return group && (group->CanMatchExplode || cell->CurrentItem()->IsSpecialItem());
}

void Perform(const Tap& tap) {
  const std::optional<Vec2> position = tap.ToPixels();
  const bool hitsButton = position && HitsButton(*position), hitsPiece = position && HitsPiece(*position);
  if (!hitsButton && !hitsPiece)
    std::fprintf(stderr, "the tap in step %d hits nothing\n", tap.Step);
  else if (tap.OnBoard && !hitsPiece)
    std::fprintf(stderr, "the tap in step %d does not reach the board: something is in front of it\n",
                 tap.Step);
  if (!position) return;
  Input::Instance().ReportTouch(0, TouchPhase::Began, *position);
  Input::Instance().ReportTouch(0, TouchPhase::Ended, *position);
}

// Stores the drawing as a level without a tutorial, and returns an attempt at it.
game::Attempt StoreDrawing(const std::filesystem::path& path) {
  constexpr int levelNo = 30;
  game::LevelMetaData level = game::ParseLevelDrawing(engine::ReadFile(path).value()).Level;
  level.Name = path.stem();
  Files& files = Files::Current();
  files.Write(files.DataFolder() / game::OnlineLevelsFolder / "film", wire::WriteWithLength(level));
  return {.LevelNo = levelNo, .DownloadedFile = "film"};
}

}  // namespace

int main(int count, char** arguments) try {
  if (count < 6) return Fail("usage: film LEVEL FOLDER SIZE EVERY COUNT TAP@STEP …");
  const std::string folder = arguments[2];
  std::filesystem::create_directories(folder);
  PixelSize size;
  if (std::sscanf(arguments[3], "%dx%d", &size.Width, &size.Height) != 2)
    return Fail("write a size as 360x640");
  int every = 1, first = 0;
  if (std::sscanf(arguments[4], "%d@%d", &every, &first) < 1 || every < 1)
    return Fail("write the steps between two pictures as 2 or 2@240");
  const int pictures = ToNumber<int>(arguments[5]).value_or(0);
  if (pictures < 1) return Fail("write the number of pictures as 24");
  std::vector<Tap> taps;
  for (int i = 6; i < count; ++i) taps.push_back(ReadTap(arguments[i]));

  const auto renderer = Renderer::CreateOffscreen(size);
  if (!renderer) return Fail("cannot draw without a screen on this machine");
  MemoryFiles files;
  Loop loop;
  game::GameRun run;
  Painter painter(*renderer);
  Camera::SetWindowSize(size);
  Random::Seed(7);
  const char* won = std::getenv("LEVELS_WON");
  for (int no = 1; won && no <= std::atoi(won); ++no) run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
  for (const game::BoosterKind& booster : game::BoosterKinds())
    run.Data->Inventory.SetItemAmount(booster.Type, 5, false, false);
  const bool isDrawing = std::filesystem::exists(arguments[1]);
  const auto number = ToNumber<int>(arguments[1]);
  if (!isDrawing && !number) return Fail(std::string("no such drawing: ") + arguments[1]);
  const game::Attempt attempt = isDrawing ? StoreDrawing(arguments[1]) : game::Attempt{.LevelNo = *number};
  const int level = attempt.LevelNo;
  game::LevelBuilder::OpenedAttempt = attempt;
  loop.LoadScene(level ? "GamePlayScene" : "InitialScene");
  constexpr int maxLoadingSteps = 600;
  for (int i = 0; level && !*game::LevelBuilder::BackgroundAssetsLoaded; ++i) {
    if (i == maxLoadingSteps) return Fail("cannot load the level");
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
    if (!renderer->Read().SavePng(folder + name)) return Fail("cannot write " + folder + name);
  }
} catch (const game::LevelDrawingError& error) {
  return Fail(error.MessageIn(arguments[1]));
} catch (const std::exception& error) {
  return Fail(error.what());
}
