// The gameplay scene: the board of a loaded level, and the lives and special items that an attempt costs.
#include "board/level_builder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <functional>

#include "backend/consent_helper.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/player_data.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/template.h"
#include "items/item.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "items/vertical_rocket_item.h"
#include "levels/level_codes.h"
#include "levels/level_pack.h"
#include "levels/level_record.h"
#include "shell/object_pool.h"
#include "support/assets_folder.h"
#include "support/board_fixture.h"
#include "support/expect_failures.h"
#include "support/recording_sound.h"
#include "ui/audio_manager.h"
#include "ui/dialog_manager.h"
#include "ui/fading_and_floating_text.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

constexpr int Moves = 12;  // in each level of these tests

// Returns a level with this board, drawn as described in assets/levels/README.md. Only blue cubes fall in.
LevelMetaData Record(const std::string& board) {
  return BoardFixture::MakeLevel({.Board = board, .Moves = Moves, .Goals = {}, .Refill = "b"});
}

class LevelBuilderTest : public testing::Test {
 protected:
  // Uses all assets except the levels, which the tests create.
  LevelBuilderTest() {
    for (const auto& entry : std::filesystem::directory_iterator(folder.Shipped))
      if (entry.path().filename() != "levels")
        std::filesystem::create_symlink(entry, folder.Path() / entry.path().filename());
    std::filesystem::create_directory(folder.Path() / "levels");
    data.Inventory.SetInitialValues();
  }
  ~LevelBuilderTest() override {
    loop.RemoveAll();  // while the player's data still exists
    engine::ResetPerRun();
  }

  // Writes a level pack with these levels, then starts the one in LevelBuilder::OpenedAttempt. By default,
  // this is the first level.
  Level* Play(const std::vector<LevelMetaData>& records) {
    std::vector<LevelFile> files;
    for (const LevelMetaData& record : records)
      files.push_back({LevelFileName(int(files.size()) + 1), wire::WriteWithLength(record)});
    std::ofstream(folder.Path() / LevelPackPath, std::ios::binary) << MakeLevelPack(files);
    loop.LoadScene("GamePlayScene");
    Step(3);
    return LevelBuilder::ActiveLevel();
  }
  void Step(int frames) {
    for (int i = 0; i < frames; ++i) loop.Step(false);
  }
  // Steps until the condition is true, for 20 seconds of game time at most. Returns whether it is true.
  bool StepUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 60 * 20 && !condition(); ++i) Step(1);
    return condition();
  }
  // Returns the board as text, in the same format as BoardFixture::Board.
  static std::string Board() {
    const TessaryGrid& grid = *LevelBuilder::ActiveLevel()->CurrentGrid;
    std::string text;
    for (int y = grid.Height - 1; y >= 0; --y)
      for (int x = 0; x < grid.Width; ++x)
        text += BoardFixture::CodeOf(*grid.At(x, y)) + (x < grid.Width - 1 ? " " : y > 0 ? "\n" : "");
    return text;
  }
  int Lives() { return data.Lives.CurrentLifeData().LivesCount; }
  bool IsMarkedAsPlaying() { return data.SimpleProperties.KeyExists(KeyGamePlayCrash); }

  support::AssetsFolder folder;
  engine::MemoryFiles files;
  engine::Loop loop;
  PlayerData data;
  ConsentHelper consent;
};

TEST_F(LevelBuilderTest, BuildsTheStoredBoard) {
  const Level* level = Play({Record(". y* 1\nr . -")});
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), ". y* b\nr . -");
  EXPECT_EQ(level->MovesLeft(), Moves);
}

TEST_F(LevelBuilderTest, AddsAGoalForTheBubblesOfSoap) {
  LevelMetaData record = Record("y y");
  record.GoalList = {
      {.Name = "balloongoal", .Count = 2}, {.Name = "nothing"}, {.Name = "soapgoal", .Count = 1}};
  const Level* level = Play({record});
  ASSERT_TRUE(level);
  std::string goals;
  for (const Goal& goal : level->Goals)
    goals += std::string(Name(goal.Type)) + " " + std::to_string(goal.Count) + ", ";
  EXPECT_EQ(goals, "Bubble 0, Balloon 2, Soap 1, ");
}

// Pieces above the separator aren't on the board yet. They are the first to fall in.
TEST_F(LevelBuilderTest, KeepsThePiecesThatWaitAboveTheBoard) {
  const Level* level =
      Play({Record("o - y\n"
                   "g . 1\n"
                   "Seperator y y\n"
                   ". y* 1\n"
                   "r . -")});
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), ". y* b\nr . -");
  std::string waiting;  // column by column, each from the bottom up
  for (size_t x = 0; x < 3; ++x, waiting += '|')
    for (const ItemDescription& piece : level->PreDefinedFills[x])
      waiting += GetColorCode(AsMatchType(piece.ItemType));
  EXPECT_EQ(waiting, "go||by|");
  EXPECT_EQ(level->MatchTypes, (std::set{MatchType::Yellow, MatchType::Red, MatchType::Blue}))
      << "colours must not count until their cubes fall in";
}

TEST_F(LevelBuilderTest, CentresTheBoardAndConnectsTheCellsOfEachColumn) {
  const Level* level = Play({Record(". y y\nr . y")});
  ASSERT_TRUE(level);
  const TessaryGrid& grid = *level->CurrentGrid;
  for (const Cell* cell : grid.WalkOnExistings())
    EXPECT_EQ(cell->IsFilling, cell != grid.At(2, 0))
        << "new pieces must enter at the top: " << cell->ToString();
  EXPECT_EQ(grid.At(2, 1)->FirstExistingBottomCell, grid.At(2, 0));
  EXPECT_TRUE(grid.At(1, 1)->IsFloor) << "there is only a hole below";
  EXPECT_EQ(grid.At(0, 0)->GetFrozenPosition().x, -1) << "the middle of the second column is at 0";
  EXPECT_EQ(grid.At(2, 1)->CurrentItem()->Host().WorldPosition(), grid.At(2, 1)->GetFrozenPosition());
}

TEST_F(LevelBuilderTest, IgnoresInvalidPiecesAndGoalsAndCorrectsTheStars) {
  LevelMetaData record = Record("y GD\n- r");  // there is no room for the giant duck
  constexpr int unknownPiece = 999;
  record.CellList[2].TiledObject->Id = unknownPiece;
  record.Stars = {500, 0};
  for (const char* name : {"duckgoal", "balloongoal", "crategoal", "bluecubegoal", "eastereggGoal"})
    record.GoalList.push_back({.Name = name, .Count = 1});
  const Level* level = Play({record});
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), "y -\n- r");
  EXPECT_EQ(level->Goals.size(), 4u) << "there is only room for four goals";
  EXPECT_EQ(level->Stars, (std::array{500, 501, 502}));
}

TEST_F(LevelBuilderTest, RebuildsTheBoardForEachAttemptWithPooledPieces) {
  const engine::Ref<Level> first = Play({Record("y y y\ny y y")});
  const auto prefab = [](ItemType type) {
    return ItemResourcesManager::Instance()->GetResources(type)->Prefab;
  };
  const engine::Template& cube = *prefab(ItemType::SolidColor1);
  EXPECT_EQ(prefab(ItemType::SolidColor5), &cube) << "cubes of all colours share one pool";
  const int pooled = ObjectPool::Current().CountPooled(cube);
  LevelBuilder::Instance()->RetryLevel();
  EXPECT_EQ(Board(), "y y y\ny y y");
  Step(1);
  EXPECT_FALSE(first);
  EXPECT_EQ(ObjectPool::Current().CountSpawned(cube), 6);
  EXPECT_EQ(ObjectPool::Current().CountPooled(cube), pooled);
}

TEST_F(LevelBuilderTest, TakesALifeForEachAttempt) {
  const int lives = Lives();
  Play({Record("y")});
  EXPECT_EQ(Lives(), lives - 1);
  EXPECT_TRUE(IsMarkedAsPlaying());
  LevelBuilder::Instance()->RetryLevel();
  EXPECT_EQ(Lives(), lives - 2);
}

TEST_F(LevelBuilderTest, StopsTheMusicOfALostAttempt) {
  Play({Record("y")});
  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  LevelBuilder::Instance()->RetryLevel();
  EXPECT_EQ(sound.Log(), "stinger_level_failed@-1 stop@-1");
}

TEST_F(LevelBuilderTest, KeepsTheOldBoardUntilAllPiecesHaveLandedAndSettled) {
  const engine::Ref<Level> old = Play({Record("y")});
  engine::Hold fall = FallManager::AddOneFall();
  LevelBuilder::Instance()->RetryLevel();
  Step(100);
  EXPECT_TRUE(old);
  fall.Release();
  Step(30);
  EXPECT_TRUE(old) << "pieces that have just landed need time to settle";
  EXPECT_TRUE(StepUntil([&] { return !old; }));
  EXPECT_EQ(Board(), "y");
}

TEST_F(LevelBuilderTest, PlaysTheLevelsSongEvenIfLoadingIsSlow) {
  Play({Record("y y")});
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  DialogManager dialogs;  // so that the goals are shown before the level starts
  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  TessarySceneManager::CurrentScene = Scenes::Map;
  TessarySceneManager::Load(Scenes::GamePlay);
  engine::Hold slow = TessarySceneManager::HoldLoadingScreen();
  Step(400);  // the song usually starts after 4 seconds
  EXPECT_EQ(sound.Log(), "");
  slow.Release();
  Step(60);
  EXPECT_EQ(sound.Log(), "song gameplay2 goal_banner_in");
}

TEST_F(LevelBuilderTest, ReturnsToTheMapWithoutTakingALifeIfALevelCannotStart) {
  LevelMetaData broken = Record("y y");
  broken.CellList.clear();
  Play({Record("y y"), broken});
  const int lives = Lives();
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  const auto expectMap = [&] {
    EXPECT_TRUE(StepUntil([] {
      return TessarySceneManager::CurrentScene == Scenes::Map && !TessarySceneManager::IsInLoading() &&
             !LoadingScreenDisplayer::IsLoadingBeingDiplayed();
    }));
    EXPECT_TRUE(ToastManager::Instance()->ErrorMessage->Host().Active()) << "an error message must appear";
  };

  LevelBuilder::OpenedAttempt->LevelNo = 2;
  TessarySceneManager::Load(Scenes::GamePlay);
  expectMap();
  EXPECT_EQ(Lives(), lives);

  LevelBuilder::OpenedAttempt->LevelNo = 1;
  TessarySceneManager::Load(Scenes::GamePlay);
  Step(100);
  EXPECT_EQ(Lives(), lives - 1);
  const auto emptyCell = engine::Template::FromText("cell", R"({ "components": { "Cell": {} } })");
  LevelBuilder::Instance()->CellTemplate = emptyCell.get();
  LevelBuilder::Instance()->RetryLevel();
  support::ExpectFailures(1);
  EXPECT_EQ(Lives(), lives - 1);
  EXPECT_FALSE(IsMarkedAsPlaying());
  expectMap();
}

TEST_F(LevelBuilderTest, StartsWithAPossibleMatchIfTheGroupsAllowIt) {
  Play({BoardFixture::MakeLevel({.Board = "1 1", .Refill = "y r b g p o"})});
  for (int i = 0; i < 20; ++i) {
    const std::string board = Board();
    EXPECT_EQ(board.front(), board.back()) << board;
    LevelBuilder::Instance()->RetryLevel();
  }
}

// The variant "2,3" adds five moves after two tries, and five more after each further three tries.
TEST_F(LevelBuilderTest, AddsMovesAfterManyTriesInTheAbTest) {
  const struct {
    const char* Variant;
    int Tries, ExtraMoves;
  } cases[] = {{"2,3", 0, 0},  {"2,3", 1, 0},   {"2,3", 2, 5},           {"2,3", 4, 5},
               {"2,3", 5, 10}, {"0,4", 0, 5},   {"0,0", 9, 0},           {"1,0", 7, 5},
               {"x", 9, 0},    {"2, 3", 5, 10}, {"-2147483648,1", 1, 10}};
  for (const auto& [variant, tries, extraMoves] : cases) {
    data.SimpleProperties.UpdateOrCreateValueByKey(KeyAbLevelMove, variant);
    LevelBuilder::ResetLevelTryCount();
    LevelBuilder::IncreaseLevelTryCount(7);  // must not affect level 1
    for (int i = 0; i < tries; ++i) LevelBuilder::IncreaseLevelTryCount(1);
    const Level* level = Play({Record("y")});
    EXPECT_EQ(level->MovesLeft(), Moves + extraMoves) << variant << " after " << tries;
  }
}

TEST_F(LevelBuilderTest, AllowsAMoveEvenIfItCannotBeCountedAsATry) {
  support::ExpectFailures(1);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyAbLevelMove, "2,3");
  Level* level = Play({Record("y")});
  data.Database.ExecuteQuery("pragma query_only = 1");  // from now on, nothing can be stored
  constexpr int movesPerTry = 5;
  for (int move = 0; move < movesPerTry; ++move) EXPECT_NO_THROW(level->IncreaseMoveCount());
}

// At most 99 moves are added. Moves are only taken away if at least half of them remain.
TEST_F(LevelBuilderTest, LimitsTheExtraMovesOfAStage) {
  for (const auto& [extra, applied] : {std::pair{3, 3}, {-5, -5}, {-30, 0}, {999, 99}}) {
    LevelBuilder::OpenedAttempt->ExtraMoves = extra;
    EXPECT_EQ(Play({Record("y")})->MovesLeft(), Moves + applied) << extra;
  }
}

TEST_F(LevelBuilderTest, ChargesOnlyForSpecialItemsThatFindAPlace) {
  data.Inventory.SetItemAmount(InventoryItemType::Rocket, 1, false, false);
  data.Inventory.SetItemAmount(InventoryItemType::Bomb, 1, false, false);
  LevelBuilder::OpenedAttempt->SpecialItems = {ItemType::Rocket, ItemType::Bomb};
  data.Levels.SaveOrUpdateLevel(1, 1000, 1);  // won before, so that its tutorial isn't shown
  const Level* level = Play({Record("y -")});
  const auto isPlayable = [] {
    return !FallManager::AreFallsBlocked() && !TapListener::Instance()->BlockRequests.IsHeld();
  };
  EXPECT_TRUE(FallManager::AreFallsBlocked());
  EXPECT_TRUE(TapListener::Instance()->BlockRequests.IsHeld());
  EXPECT_EQ(Board(), "y -") << "the cube must stay until the rocket has landed";
  EXPECT_TRUE(StepUntil(isPlayable));
  EXPECT_EQ(level->CurrentGrid->At(0, 0)->CurrentItem()->GetItemType(), ItemType::Rocket);
  EXPECT_EQ(data.Inventory.GetItemAmount(InventoryItemType::Rocket), 0);
  EXPECT_EQ(data.Inventory.GetItemAmount(InventoryItemType::Bomb), 1);
}

// The direction of most other rockets is random, so each cell is tried several times.
TEST_F(LevelBuilderTest, GivesRocketsInLevel2TheDirectionThatItsTutorialNeeds) {
  std::string board;
  for (int row = 0; row < 9; ++row) board += "y y y y y y y y y\n";
  const LevelMetaData record = Record(board);
  LevelBuilder::OpenedAttempt->LevelNo = 2;
  Level* level = Play({record, record});
  const struct {
    int X, Y;
    bool Vertical;
  } cases[] = {{0, 5, true}, {1, 4, true}, {2, 3, true}, {4, 6, true}, {6, 1, false}, {5, 2, false}};
  for (const auto& [x, y, vertical] : cases)
    for (int i = 0; i < 5; ++i) {
      SpecialItem* rocket = LevelBuilder::Instance()->CreateSpecialItem(
          ItemType::Rocket, MatchType::None, {0, 0, 0}, *level->CurrentGrid->At(x, y));
      EXPECT_EQ(dynamic_cast<VerticalRocketItem*>(rocket) != nullptr, vertical) << x << " " << y;
      rocket->RemoveSelf();
    }
}

}  // namespace
}  // namespace game
