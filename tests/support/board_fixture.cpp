#include "support/board_fixture.h"

#include <algorithm>
#include <functional>
#include <sstream>
#include <stdexcept>

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "engine/camera.h"
#include "engine/random.h"
#include "engine/touch.h"
#include "items/collector_items_controller.h"
#include "items/disco_ball_item.h"
#include "items/item.h"
#include "levels/item_catalogue.h"
#include "levels/level_codes.h"
#include "levels/level_drawing.h"
#include "levels/level_record.h"
#include "play/score_manager.h"
#include "play/tutorial_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

constexpr std::string_view colors = "yrbgpo";

// Returns the id that stored levels use for a piece. `code`: the piece's code in level drawings, such as "RH"
// (assets/levels/README.md).
int IdOf(std::string_view code) {
  const std::optional<TiledEditorId> piece = ParsePieceCode(code);
  if (!piece) throw std::invalid_argument("no piece has the code " + std::string(code));
  return Index(*piece);
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

std::string CodeOfItem(const Item& item) {
  const ItemType type = item.GetItemType();
  if (IsCube(type)) return std::string(1, colors[size_t(Index(item.GetMatchType()))]);
  switch (type) {
    case ItemType::Bomb:
      return "BO";
    case ItemType::Rocket:
      return item.CanCastShadow() ? "RV" : "RH";
    case ItemType::DiscoBall: {
      const MatchType color = static_cast<const DiscoBallItem&>(item).EffectiveItemType;
      return std::string("D") + (IsColor(color) ? colors[size_t(Index(color))] : '?');
    }
    default:
      break;
  }
  const int layers = item.GetLayerCount();
  return std::string(Name(type)) + (layers > 1 ? std::to_string(layers) : "");
}

}  // namespace

LevelMetaData BoardFixture::MakeLevel(const Setup& setup) {
  LevelMetaData level = ParseLevelDrawing(setup.LinesBeforeBoard + "\nboard\n" + setup.Board).Level;
  level.Name = "Bench";
  level.MoveCount = setup.Moves;
  for (const Goal& goal : setup.Goals) {
    if (FindGoalType(goal.Name) == ItemType::None)
      throw std::invalid_argument("no goal is called " + goal.Name);
    level.GoalList.push_back({.Name = goal.Name, .Count = goal.Count});
  }
  GroupMetaData refill{.Name = "group1", .Ratio = 1, .UseForDrop = 1};
  for (const std::string& code : Words(setup.Refill)) refill.Items.push_back({.Id = IdOf(code)});
  level.GroupList.insert(level.GroupList.begin(), std::move(refill));
  level.Stars.assign(setup.Stars.begin(), setup.Stars.end());
  return level;
}

BoardFixture::BoardFixture(const Setup& setup) : _data(setup.PlayerFile) {
  Start(MakeLevel(setup), setup.LevelNo, setup.Seed);
}

BoardFixture::BoardFixture(const LevelMetaData& level, int levelNo, uint64_t seed, bool withTutorial) {
  Start(level, levelNo, seed);
  if (!withTutorial && TutorialManager::TutorialActive()) {
    TutorialManager::Instance()->RemoveSelf();
    Step();
  }
}

BoardFixture::~BoardFixture() {
  engine::Input::Instance().Cancel();
  _loop.RemoveAll();  // before the player's data is closed
}

void BoardFixture::Start(const LevelMetaData& level, int levelNo, uint64_t seed) {
  engine::Random::Seed(seed);
  engine::Files::Current().Write(_files.DataFolder() / OnlineLevelsFolder / "bench",
                                 wire::WriteWithLength(level));
  LevelBuilder::OpenedAttempt = Attempt{.LevelNo = levelNo, .DownloadedFile = "bench"};
  _loop.LoadScene("GamePlayScene");
  for (int i = 0; i < 600 && !*LevelBuilder::BackgroundAssetsLoaded; ++i) Step();
  if (!LevelBuilder::ActiveLevel()) throw std::runtime_error("the level did not start");
}

void BoardFixture::Step(int frames) {
  for (int i = 0; i < frames; ++i) {
    engine::Input::Instance().BeginFrame();
    _loop.Step(false);
  }
}

void BoardFixture::Tap(int x, int y) {
  const auto isBlocked = [&] {
    return TutorialManager::TutorialActive() && !TutorialManager::Instance()->CanClick(&Cell(x, y));
  };
  for (int i = 0; i < 120 && isBlocked(); ++i) Step();
  const engine::Vec2 position =
      TapListener::Instance()->TouchCamera->ToScreen(engine::Vec2(Cell(x, y).GetFrozenPosition()));
  engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Began, position);
  engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Ended, position);
  Step(2);
}

bool BoardFixture::IsSettled() const {
  return !FallManager::AreThereActiveAnimations() && !FallManager::AreFallsBlocked() &&
         !CollectorItemsController::HasPendingLaunches() &&
         !Level().JellyItemManager->AreThereSpecialItemsInAction();
}

int BoardFixture::StepUntilSettled() {
  constexpr int tooLong = 60 * 60, minSettledFrames = 3;
  int frames = 0;
  for (int settledFrames = 0; settledFrames < minSettledFrames; ++frames) {
    Step();
    settledFrames = IsSettled() ? settledFrames + 1 : 0;
    if (frames > tooLong) throw std::runtime_error("the board never settles: " + ActiveHolds());
  }
  return frames;
}

bool BoardFixture::StepUntil(const std::function<bool()>& condition) {
  constexpr int tooLong = 60 * 20;
  for (int frames = 0; frames < tooLong && !condition(); ++frames) Step();
  return condition();
}

Level& BoardFixture::Level() const { return *LevelBuilder::ActiveLevel(); }

Cell& BoardFixture::Cell(int x, int y) const {
  game::Cell* cell = Level().CurrentGrid->At(x, y);
  if (!cell) throw std::out_of_range("no such cell");
  return *cell;
}

Item* BoardFixture::ItemAt(int x, int y) const {
  return Cell(x, y).HasItem() ? Cell(x, y).CurrentItem() : nullptr;
}

std::string BoardFixture::CodeOf(const game::Cell& cell) {
  if (!cell.Exists) return ".";
  std::string code = cell.HasItem() ? CodeOfItem(*cell.CurrentItem()) : "-";
  if (cell.HasBubble) code += '*';
  if (cell.HasCellItem()) code += '~';
  return code;
}

std::string BoardFixture::Board() const {
  const TessaryGrid& grid = *Level().CurrentGrid;
  std::string text;
  for (int y = grid.Height - 1; y >= 0; --y)
    for (int x = 0; x < grid.Width; ++x) {
      text += CodeOf(*grid.At(x, y));
      if (x < grid.Width - 1)
        text += ' ';
      else if (y > 0)
        text += '\n';
    }
  return text;
}

std::string BoardFixture::Goals() const {
  std::string text;
  for (const game::Goal& goal : Level().Goals)
    text += (text.empty() ? "" : ", ") + std::string(Name(goal.Type)) + " " + std::to_string(goal.Count);
  return text;
}

int BoardFixture::MovesLeft() const { return Level().MovesLeft(); }
int BoardFixture::Score() const { return ScoreManager::Score(); }

std::string BoardFixture::ActiveHolds() const {
  std::string text;
  const auto add = [&](const engine::HoldCounter& counter) {
    if (counter.IsHeld())
      text +=
          (text.empty() ? "" : ", ") + std::string(counter.Name()) + " " + std::to_string(counter.Count());
  };
  FallManager& falls = *FallManager::Instance();
  for (const engine::HoldCounter* counter :
       {&falls.Falls, &falls.WaitingFallBlockers, &falls.MechanicAnimations, &falls.StatAnimations,
        &TapListener::Instance()->BlockRequests, &HintManager::Instance()->HintBlockers,
        &HintManager::Instance()->ShuffleBlockers, &Level().WinBlockers,
        &Level().JellyItemManager->SpecialItemsInAction})
    add(*counter);
  if (const auto* taps = BoosterTapListener::Instance()) add(taps->BlockRequests);
  for (const game::Cell* cell : Level().CurrentGrid->WalkOnAll()) add(cell->FallBlockers);
  return text;
}

uint64_t BoardFixture::Hash() const {
  const std::string all = Board() + Goals() + std::to_string(MovesLeft()) + " " + std::to_string(Score()) +
                          " " + std::to_string(engine::Random::Gameplay().State());
  uint64_t hash = 14695981039346656037u;
  for (const char letter : all) hash = (hash ^ uint8_t(letter)) * 1099511628211u;
  return hash;
}

}  // namespace game
