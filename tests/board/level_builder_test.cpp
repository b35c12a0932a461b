// The gameplay scene: the board of a loaded level, and the lives and special items that an attempt costs.
#include "board/level_builder.h"

#include <gtest/gtest.h>

#include <fstream>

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
#include "levels/level_pack.h"
#include "levels/level_record.h"
#include "shell/object_pool.h"
#include "support/assets_folder.h"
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

LevelMetaData Record(int width, int height, const std::vector<int>& ids) {
  LevelMetaData record{.Name = "Test", .Width = width, .Height = height, .MoveCount = 12};
  for (const int id : ids) record.CellList.push_back({.TiledObject = TiledObjectMetaData{.Id = id}});
  record.GroupList = {{.Name = "group1", .Ratio = 1, .Items = {{.Id = 3}}, .UseForDrop = 1}};
  record.Stars = {100, 200, 300};
  return record;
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
  // Returns the colours of the pieces as numbers, row by row from the top. "." is a cell without a piece, " "
  // a hole.
  static std::string Board() {
    const TessaryGrid& grid = *LevelBuilder::ActiveLevel()->CurrentGrid;
    std::string rows;
    for (int y = grid.Height - 1; y >= 0; --y, rows += '|')
      for (int x = 0; x < grid.Width; ++x) {
        const Cell& cell = *grid.At(x, y);
        rows += !cell.Exists      ? ' '
                : !cell.HasItem() ? '.'
                                  : char('1' + Index(cell.CurrentItem()->GetMatchType()));
      }
    return rows;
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
  // The 10 in the first column is the separator: pieces in the rows above it enter the board later.
  LevelMetaData record = Record(3, 5, {6, 9, 1, 4, 0, 21, 10, 1, 1, 0, 1, 21, 2, 0, 9});
  record.GoalList = {
      {.Name = "balloongoal", .Count = 2}, {.Name = "nothing"}, {.Name = "soapgoal", .Count = 1}};
  record.CellList[10].BubbleCount = 1;
  const Level* level = Play({record});
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), " 13|2 .|");
  EXPECT_TRUE(level->CurrentGrid->At(1, 1)->HasBubble);
  EXPECT_EQ(level->MovesLeft(), 12);
  EXPECT_EQ(level->MatchTypes, (std::set{MatchType::Yellow, MatchType::Red, MatchType::Blue}));

  std::string goals;
  for (const Goal& goal : level->Goals) goals += goal.ToString();
  EXPECT_EQ(goals, "[Goal: Type=Bubble, Count=0][Goal: Type=Balloon, Count=2][Goal: Type=Soap, Count=1]");

  std::string queues;
  for (const auto& queue : level->PreDefinedFills)
    for (const ItemDescription& piece : queue) queues += std::string(Name(piece.ItemType)) + " ";
  EXPECT_EQ(queues, "SolidColor4 SolidColor6 SolidColor3 SolidColor1 ");

  const TessaryGrid& grid = *level->CurrentGrid;
  const auto fills = [&](int x, int y) { return grid.At(x, y)->IsFilling; };
  EXPECT_TRUE(fills(0, 0) && fills(1, 1) && fills(2, 1) && !fills(2, 0));
  EXPECT_EQ(grid.At(2, 1)->FirstExistingBottomCell, grid.At(2, 0));
  EXPECT_TRUE(grid.At(1, 1)->IsFloor);
  // The board is centred, and the pieces are in the middle of their cells.
  EXPECT_EQ(grid.At(0, 0)->GetFrozenPosition().x, -1);
  EXPECT_EQ(grid.At(2, 1)->CurrentItem()->Host().WorldPosition(), grid.At(2, 1)->GetFrozenPosition());
}

TEST_F(LevelBuilderTest, IgnoresInvalidPiecesAndGoalsAndCorrectsTheStars) {
  constexpr int giantDuck = 121, unknown = 999;
  LevelMetaData record = Record(2, 2, {1, giantDuck, unknown, 2});
  record.Stars = {500, 0};
  for (const char* name : {"duckgoal", "balloongoal", "crategoal", "bluecubegoal", "eastereggGoal"})
    record.GoalList.push_back({.Name = name, .Count = 1});
  const Level* level = Play({record});
  ASSERT_TRUE(level);
  EXPECT_EQ(Board(), "1.|.2|");
  EXPECT_EQ(level->Goals.size(), 4u);
  EXPECT_EQ(level->Stars, (std::array{500, 501, 502}));
}

TEST_F(LevelBuilderTest, RebuildsTheBoardForEachAttemptWithPooledPieces) {
  const engine::Ref<Level> first = Play({Record(3, 3, std::vector<int>(9, 1))});
  const engine::Template& cube =
      *ItemResourcesManager::Instance()->GetResources(ItemType::SolidColor1)->Prefab;
  EXPECT_EQ(ItemResourcesManager::Instance()->GetResources(ItemType::SolidColor5)->Prefab, &cube);
  const int pooled = ObjectPool::Current().CountPooled(cube);
  EXPECT_EQ(Lives(), 4);
  EXPECT_TRUE(IsMarkedAsPlaying());

  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  AudioManager::PlayStinger(Stingers::StingerLevelFailed, false);
  LevelBuilder::Instance()->RetryLevel();
  EXPECT_EQ(sound.Log(), "stinger_level_failed@-1 stop@-1")
      << "a new attempt must stop the music of the lost one";
  EXPECT_EQ(Board(), "111|111|111|");
  Step(1);
  EXPECT_FALSE(first);
  EXPECT_EQ(ObjectPool::Current().CountSpawned(cube), 9);
  EXPECT_EQ(ObjectPool::Current().CountPooled(cube), pooled);
  EXPECT_EQ(Lives(), 3);

  // As long as something is falling, the old board stays.
  const engine::Ref<Level> second = LevelBuilder::ActiveLevel();
  engine::Hold fall = FallManager::AddOneFall();
  LevelBuilder::Instance()->RetryLevel();
  Step(100);
  EXPECT_TRUE(second);
  fall.Release();
  Step(60);
  EXPECT_TRUE(second) << "pieces that have just landed need time to settle";
  Step(30);
  EXPECT_FALSE(second);
  EXPECT_EQ(Board(), "111|111|111|");
}

TEST_F(LevelBuilderTest, PlaysTheLevelsSongEvenIfLoadingIsSlow) {
  Play({Record(3, 3, {2, 2, 2, 2, 2, 2, 2, 2, 2})});
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  DialogManager dialogs;  // so that the goals are shown before the level starts
  support::RecordingSound sound;
  engine::Node::Make("AudioManager").Add<AudioManager>();
  TessarySceneManager::CurrentScene = Scenes::Map;
  TessarySceneManager::Load(Scenes::GamePlay);
  engine::Hold slow = TessarySceneManager::HoldLoadingScreen();
  Step(400);
  EXPECT_EQ(sound.Log(), "");
  slow.Release();
  Step(60);
  EXPECT_EQ(sound.Log(), "song gameplay2 goal_banner_in");
}

TEST_F(LevelBuilderTest, ReturnsToTheMapWithoutTakingALifeIfALevelCannotStart) {
  LevelMetaData broken = Record(2, 2, {});
  Play({Record(2, 2, {1, 1, 2, 2}), broken});
  EXPECT_EQ(Lives(), 4);
  engine::Node::Make("SceneManager").Add<TessarySceneManager>();
  engine::Template::Find("Shell/LoadingScreen")->Instantiate();
  const auto expectMap = [&] {
    Step(100);
    EXPECT_FALSE(TessarySceneManager::IsInLoading() || LoadingScreenDisplayer::IsLoadingBeingDiplayed());
    EXPECT_EQ(TessarySceneManager::CurrentScene, Scenes::Map);
    EXPECT_TRUE(ToastManager::Instance()->ErrorMessage->Host().Active()) << "an error message must appear";
  };

  LevelBuilder::OpenedAttempt->LevelNo = 2;
  TessarySceneManager::Load(Scenes::GamePlay);
  expectMap();
  EXPECT_EQ(Lives(), 4);

  LevelBuilder::OpenedAttempt->LevelNo = 1;
  TessarySceneManager::Load(Scenes::GamePlay);
  Step(100);
  EXPECT_EQ(Lives(), 3);
  const auto emptyCell = engine::Template::FromText("cell", R"({ "components": { "Cell": {} } })");
  LevelBuilder::Instance()->CellTemplate = emptyCell.get();
  LevelBuilder::Instance()->RetryLevel();
  support::ExpectFailures(1);
  EXPECT_EQ(Lives(), 3);
  EXPECT_FALSE(IsMarkedAsPlaying());
  expectMap();
}

TEST_F(LevelBuilderTest, StartsWithAPossibleMatchIfTheGroupsAllowIt) {
  LevelMetaData record = Record(2, 1, {21, 21});
  for (int id = 1; id <= 6; ++id) record.GroupList[0].Items.push_back({.Id = id});
  Play({record});
  for (int i = 0; i < 20; ++i) {
    EXPECT_EQ(Board()[0], Board()[1]);
    LevelBuilder::Instance()->RetryLevel();
  }
}

TEST_F(LevelBuilderTest, AddsMovesAfterManyTriesInTheAbTest) {
  const struct {
    const char* Test;
    int Tries, Moves;
  } cases[] = {{"2,3", 0, 0},  {"2,3", 1, 0},   {"2,3", 2, 5},           {"2,3", 4, 5},
               {"2,3", 5, 10}, {"0,4", 0, 5},   {"0,0", 9, 0},           {"1,0", 7, 5},
               {"x", 9, 0},    {"2, 3", 5, 10}, {"-2147483648,1", 1, 10}};
  for (const auto& [test, tries, moves] : cases) {
    data.SimpleProperties.UpdateOrCreateValueByKey(KeyAbLevelMove, test);
    LevelBuilder::ResetLevelTryCount();
    LevelBuilder::IncreaseLevelTryCount(7);  // must not affect level 1
    for (int i = 0; i < tries; ++i) LevelBuilder::IncreaseLevelTryCount(1);
    const Level* level = Play({Record(1, 1, {1})});
    EXPECT_EQ(level->MovesLeft(), 12 + moves) << test << " after " << tries;
  }
}

TEST_F(LevelBuilderTest, AllowsAMoveEvenIfItCannotBeCountedAsATry) {
  support::ExpectFailures(1);
  data.SimpleProperties.UpdateOrCreateValueByKey(KeyAbLevelMove, "2,3");
  Level* level = Play({Record(1, 1, {1})});
  data.Database.ExecuteQuery("pragma query_only = 1");
  for (int move = 0; move < 5; ++move) EXPECT_NO_THROW(level->IncreaseMoveCount());
}

TEST_F(LevelBuilderTest, LimitsTheExtraMovesOfAStage) {
  const struct {
    int Extra, Moves;
  } cases[] = {{3, 15}, {-5, 7}, {-30, 12}, {999, 12 + 99}};
  for (const auto& [extra, moves] : cases) {
    LevelBuilder::OpenedAttempt->ExtraMoves = extra;
    EXPECT_EQ(Play({Record(1, 1, {1})})->MovesLeft(), moves) << extra;
  }
}

TEST_F(LevelBuilderTest, ChargesOnlyForSpecialItemsThatFindAPlace) {
  data.Inventory.SetItemAmount(InventoryItemType::Rocket, 1, false, false);
  data.Inventory.SetItemAmount(InventoryItemType::Bomb, 1, false, false);
  LevelBuilder::OpenedAttempt->SpecialItems = {ItemType::Rocket, ItemType::Bomb};
  data.Levels.SaveOrUpdateLevel(1, 1000, 1);  // won before, so that its tutorial isn't shown
  const Level* level = Play({Record(2, 1, {1, 9})});
  EXPECT_TRUE(FallManager::AreFallsBlocked());
  EXPECT_TRUE(TapListener::Instance()->BlockRequests.IsHeld());
  EXPECT_EQ(Board(), "1.|") << "the cube must stay until the rocket has landed";
  Step(60);
  EXPECT_EQ(level->CurrentGrid->At(0, 0)->CurrentItem()->GetItemType(), ItemType::Rocket);
  EXPECT_FALSE(FallManager::AreFallsBlocked());
  EXPECT_FALSE(TapListener::Instance()->BlockRequests.IsHeld());
  EXPECT_EQ(data.Inventory.GetItemAmount(InventoryItemType::Rocket), 0);
  EXPECT_EQ(data.Inventory.GetItemAmount(InventoryItemType::Bomb), 1);
}

TEST_F(LevelBuilderTest, GivesRocketsInLevel2TheDirectionThatItsTutorialNeeds) {
  const LevelMetaData record = Record(9, 9, std::vector<int>(81, 1));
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
