// The scenes in which developers test and edit levels.
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "devtools/level_builder_before_edit.h"
#include "devtools/level_loader_controller.h"
#include "devtools/value_slider.h"
#include "engine/archive.h"
#include "engine/http.h"
#include "engine/template.h"
#include "engine/value.h"
#include "items/item.h"
#include "levels/level_drawing.h"
#include "levels/level_pack.h"
#include "levels/level_record.h"
#include "levels/tiled_editor_id.h"
#include "play/tutorial_manager.h"
#include "shell/addresses.h"
#include "social/page/chat_scroll_controller.h"
#include "support/dialog_driver.h"
#include "ui/fading_and_floating_text.h"
#include "ui/input_field.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

struct DeveloperScenes : testing::Test {
  DeveloperScenes() {
    run.Data->Inventory.SetInitialValues();
    SetAddress("GameServer", "https://game.example/");
  }

  void Open(Scenes scene) {
    TessarySceneManager::Load(scene);
    StepUntilScene(scene);
  }
  // Throws if the scene is never loaded.
  void StepUntilScene(Scenes scene) {
    driver.Step();
    const auto isOpen = [&] {
      return TessarySceneManager::CurrentScene == scene && !TessarySceneManager::IsInLoading();
    };
    if (!driver.StepUntil(isOpen)) throw std::runtime_error("the scene was never loaded");
    driver.Step(30);  // until the loading screen has faded out
  }
  engine::Node& At(std::string_view path) {
    for (const auto& root : loop.Roots())
      if (engine::Node* node = root->Find(path)) return *node;
    throw std::runtime_error("no " + std::string(path));
  }
  void Tap(std::string_view path) { driver.Tap(engine::Vec2(At(path).WorldPosition())); }
  std::string TextAt(std::string_view path) { return At(path).Get<engine::Label>()->Text(); }

  // Returns an archive with these files, like the archives that the server sends.
  std::string MakeArchive(const std::vector<std::pair<std::string, std::string>>& contents) {
    std::vector<std::filesystem::path> paths;
    for (const auto& [name, content] : contents) {
      paths.push_back("/packed/" + name);
      files.Write(paths.back(), content, engine::FileAccess::Everyone);
    }
    engine::Zip(paths, "/packed.zip");
    return *files.Read("/packed.zip");
  }

  // Taps the button for new levels and responds to its request, after letting all earlier requests fail.
  void DownloadLevels(const engine::HttpResponse& response) {
    Tap("Page/Downloaded/NewLevels");
    while (http.Requests().size() > 1 && http.Requests().front().Request.Url != "https://game.example/online")
      http.Respond({.Result = engine::HttpResult::Error});
    ASSERT_EQ(http.Requests().front().Request.Url, "https://game.example/online");
    http.Respond(response);
  }
  // Returns an archive with two levels, which are both copies of level 3.
  std::string MakeLevelArchive() {
    const std::string level = wire::WriteWithLength(*LoadLevelRecord(3));
    return MakeArchive({{"a.bin", level},
                        {"b.bin", level},
                        {"desc.json", R"({"list": [{"fileName": "a.bin", "description": "Test 1"},
                                       {"fileName": "b.bin", "description": "Marketing"},
                                       {"fileName": "../c.bin", "description": "Outside"}]})"}});
  }

  engine::MemoryFiles files;
  engine::FakeHttp http;
  engine::Loop loop;
  GameRun run;
  DialogDriver driver;
};

TEST_F(DeveloperScenes, PlayNoDownloadedLevelBeforeADownload) {
  Open(Scenes::LevelLoader);
  EXPECT_EQ(TextAt("Page/Downloaded/Description"), "No Downloaded Levels!");
  Tap("Page/Downloaded/Play");
  EXPECT_EQ(TessarySceneManager::SceneToBeLoaded, Scenes::None);
  // The slider may still be dragged when a download has left no levels.
  Tap("Page/Level/On1");
  At("Page/Downloaded/Slider").Get<ValueSlider>()->OnChange();
  EXPECT_EQ(At("Page/Level/Number").Get<InputField>()->Text(), "2");
}

TEST_F(DeveloperScenes, KeepTheDownloadedLevelsIfAnotherDownloadFails) {
  Open(Scenes::LevelLoader);
  const std::string levels = MakeLevelArchive(), completed = "Download Completed: \n";
  DownloadLevels({.Status = 200, .Body = levels});
  EXPECT_EQ(TextAt("Page/Downloaded/Description"), completed);
  for (const engine::HttpResponse& response : {engine::HttpResponse{.Status = 502, .Body = levels},
                                               {.Status = 200, .Body = "<html>"},
                                               {.Result = engine::HttpResult::TimedOut}}) {
    DownloadLevels(response);
    EXPECT_GT(TextAt("Page/Downloaded/Description").size(), completed.size()) << "the error must be shown";
  }
  Tap("Page/Downloaded/Next");
  EXPECT_EQ(TextAt("Page/Downloaded/Description"), "Test 1") << "the marketing level comes first";
}

TEST_F(DeveloperScenes, PlayDownloadedLevelsWithoutAffectingThePlayersOwn) {
  Open(Scenes::LevelLoader);
  DownloadLevels({.Status = 200, .Body = MakeLevelArchive()});
  Tap("Page/Downloaded/Next");
  Tap("Page/Downloaded/Play");
  StepUntilScene(Scenes::GamePlay);
  const Attempt& attempt = LevelBuilder::ActiveLevel()->Attempt;
  EXPECT_EQ(attempt.LevelNo, 1) << "the marketing level before it has no number";
  EXPECT_EQ(attempt.Name, *LoadLevelRecord(3)->Name);
  EXPECT_TRUE(attempt.IsTest);
  driver.Step(60 * 5);
  EXPECT_FALSE(TutorialManager::TutorialActive()) << "the tutorial of level 1 explains another board";
  Open(Scenes::Map);
  EXPECT_EQ(LevelBuilder::OpenedAttempt->LevelNo, 0) << "the tested level must not affect the player's own";
}

TEST_F(DeveloperScenes, MarkAllLevelsBeforeTheEnteredOneAsWon) {
  Open(Scenes::LevelLoader);
  At("Page/Switches/WonUntil").Get<InputField>()->SetText("21");
  Tap("Page/Switches/Win");
  StepUntilScene(Scenes::Map);
  EXPECT_EQ(run.Data->Levels.GetHighestLevelUserWon(), 20);
}

TEST_F(DeveloperScenes, EditALevelAndSaveItForThePack) {
  Open(Scenes::LevelLoader);
  At("Page/Level/Number").Get<InputField>()->SetText("3");
  for (int i = 0; i < 2; ++i) Tap("Page/Level/On1");
  Tap("Page/Level/Edit");
  StepUntilScene(Scenes::LevelEdit);
  auto& board = *static_cast<LevelBuilderBeforeEdit*>(LevelBuilder::Instance());
  const auto cell = [&](int x, int y) { return board.CurrentLevel()->CurrentGrid->At(x, y); };
  const std::string layout = "Edit/Layout/";

  Tap(layout + "Position/NoCell");  // no cell is selected yet
  driver.Tap(engine::Vec2(cell(1, 1)->Host().WorldPosition()));
  EXPECT_EQ(TextAt(layout + "Cell"), "Cell:X1,Y1");
  Tap(layout + "Position/NoCell");
  EXPECT_FALSE(cell(1, 1)->Exists);
  EXPECT_FALSE(board.CurrentClickedCell) << "the selection must be reset with the old board";

  driver.Tap(engine::Vec2(cell(1, 1)->Host().WorldPosition()));  // a hole can be selected, too
  Tap(layout + "ShowObjects");
  driver.Step(2);
  Tap(layout + "Objects/Content/Bomb");
  EXPECT_EQ(cell(1, 1)->CurrentItem()->GetItemType(), ItemType::Bomb);

  // Places a blaster, which also covers the cell above.
  driver.Tap(engine::Vec2(cell(3, 3)->Host().WorldPosition()));
  board.ChangeCellMetaDataOnNumber(CellWith(TiledEditorId::BlasterRedUp));
  EXPECT_EQ(cell(3, 3)->CurrentItem()->GetItemType(), ItemType::Blaster);

  // Fills the lower left cell with a random object from a new group, which contains only a duck. The panel
  // for groups covers the board, but taps on the panel must not select the cells behind it.
  driver.Tap(engine::Vec2(cell(0, 0)->Host().WorldPosition()));
  Tap(layout + "ShowCubes");
  Tap(layout + "Cubes/Random");
  Tap(layout + "Groups/Have/Add");
  for (const char* object : {"SolidColor4", "SolidColor4", "Duck1"})  // the second tap removes the cube
    Tap(layout + "Groups/New/Objects/" + object);
  EXPECT_EQ(TextAt(layout + "Cell"), "Cell:X0,Y0");
  Tap(layout + "Groups/New/Enter");
  driver.Step(60);
  EXPECT_EQ(cell(0, 0)->CurrentItem()->GetItemType(), ItemType::Duck) << "pieces must not move by themselves";

  Tap(layout + "Save");
  const auto file =
      LevelBuilderBeforeEdit::OutputFolder() / LevelFileName(LevelBuilder::OpenedAttempt->LevelNo);
  const auto saved = wire::ReadWithLength<LevelMetaData>(*files.Read(file));
  ASSERT_TRUE(saved);
  const int bombColumn = 1, bombRow = saved->Height - 2;  // stored rows are counted from the top
  const size_t cellIndex = size_t(bombColumn + saved->Width * bombRow);
  EXPECT_EQ(saved->CellList[cellIndex].TiledObject->Id, Index(TiledEditorId::Bomb));
  const auto json = engine::Value::Parse(*files.Read(std::filesystem::path(file).replace_extension(".json")));
  EXPECT_EQ(json.Members().front().first, "Name");
  EXPECT_EQ(json["CellList"][cellIndex]["TiledObject"]["Id"].AsNumber(), Index(TiledEditorId::Bomb));
  EXPECT_EQ(json["GroupList"].Size(), saved->GroupList.size());
  const auto drawing = files.Read(LevelBuilderBeforeEdit::OutputFolder() / (*saved->Name + ".txt"));
  EXPECT_EQ(ParseLevelDrawing(*drawing).Level.CellList[cellIndex].TiledObject->Id,
            Index(TiledEditorId::Bomb));
  Tap(layout + "Exit");
  StepUntilScene(Scenes::LevelLoader);
  Tap("Page/Level/Edit");
  StepUntilScene(Scenes::LevelEdit);
  const TessaryGrid& reopened = *LevelBuilder::ActiveLevel()->CurrentGrid;
  EXPECT_EQ(reopened.At(1, 1)->CurrentItem()->GetItemType(), ItemType::Bomb)
      << "the editor must open the saved level";
}

TEST_F(DeveloperScenes, PlayAndEditDrawingsWithoutDamagingThem) {
  const std::filesystem::path folder = "/drawings", drawing = folder / "0001_first_taps.txt";
  SetKey("LevelFolder", folder);
  const std::string opening = "# By hand.\nmoves 7\nstars 1 2 3\ngoals 3 red\ngroup 1 y r\nboard\n";
  const auto write = [&](const std::string& row) {
    files.Write(drawing, opening + row + "\n1 1 1\n", engine::FileAccess::Everyone);
  };

  // If the text file with the level's drawing is invalid, an error is shown. The editor must not open,
  // because saving would overwrite the file.
  write("r xx 1");
  Open(Scenes::LevelLoader);
  for (const char* button : {"Page/Level/Play", "Page/Level/Edit"}) {
    Tap(button);
    EXPECT_EQ(ToastManager::Instance()->ErrorMessage->TextItSelf->Text(),
              "0001_first_taps.txt:7: no piece has the code xx");
    EXPECT_EQ(TessarySceneManager::SceneToBeLoaded, Scenes::None);
  }

  write("r* 1 1");
  Tap("Page/Level/Edit");
  StepUntilScene(Scenes::LevelEdit);
  auto& board = *static_cast<LevelBuilderBeforeEdit*>(LevelBuilder::Instance());
  const auto put = [&](TiledEditorId id) {
    board.CurrentClickedCell = *board.CurrentLevel()->CurrentGrid->At(0, 1);
    board.ChangeCellMetaDataOnNumber(CellWith(id));
    board.SaveLevelMetaData();
    const std::string text = *files.Read(drawing);
    return text.substr(text.find("board"));
  };
  EXPECT_EQ(put(TiledEditorId::SolidColor1), "board\n  y* 1 1\n  1  1 1\n")
      << "a new colour must not remove the bubble";
  EXPECT_EQ(put(TiledEditorId::Bomb), "board\n  BO 1 1\n  1  1 1\n");
  EXPECT_TRUE(files.Read(drawing)->starts_with("# By hand.\n"));
  write("b b b");
  EXPECT_EQ(put(TiledEditorId::SolidColor2), "board\nb b b\n1 1 1\n")
      << "changes made elsewhere must not be overwritten";

  Open(Scenes::LevelLoader);
  Tap("Page/Level/Play");
  StepUntilScene(Scenes::GamePlay);
  EXPECT_EQ(LevelBuilder::ActiveLevel()->MaximumMovesAllowed, 7) << "the level must be played as it is drawn";
}

TEST_F(DeveloperScenes, DrawANewLevelFromNothing) {
  const int levelNo = CountLevels() + 1;  // not in the pack yet
  const std::filesystem::path drawing = "/drawings/" + std::to_string(levelNo) + "_new.txt";
  SetKey("LevelFolder", drawing.parent_path());
  files.Write(drawing, "board\n. .\n. .\n", engine::FileAccess::Everyone);
  LevelBuilder::OpenedAttempt = Attempt{.LevelNo = levelNo};  // so that this level is selected
  Open(Scenes::LevelLoader);
  Tap("Page/Level/Edit");
  StepUntilScene(Scenes::LevelEdit);
  auto& board = *static_cast<LevelBuilderBeforeEdit*>(LevelBuilder::Instance());
  board.CurrentClickedCell = *board.CurrentLevel()->CurrentGrid->At(0, 0);
  board.ChangeCellMetaDataOnNumber(CellWith(TiledEditorId::Bomb));
  board.SaveLevelMetaData();
  EXPECT_EQ(files.Read(drawing), "board\n  .  .\n  BO .\n") << "the editor must be able to open it again";
}

TEST_F(DeveloperScenes, AddAndRemoveRowsOfTheChatList) {
  engine::Template::FromText("Chats", R"({ "children": [
    { "components": { "Camera": { "HalfHeight": 9.1 }, "CameraSizer": { "DesiredWidth": 10.24 },
                      "SpriteButtonListener": {} } },
    { "name": "Bench", "use": "Tools/chat_bench" }]})")
      ->Instantiate();
  driver.Step(2);
  const auto& list = At("Bench/List").Get<ChatScrollController>()->GetEntries();
  for (const char* button : {"Add", "Add", "Add", "Middle", "First", "Last", "Last"})
    Tap("Bench/" + std::string(button));
  EXPECT_TRUE(list.empty());
  Tap("Bench/Add");
  EXPECT_EQ(list.size(), 1u);
}

TEST_F(DeveloperScenes, SlowTheGameDown) {
  engine::Template::FromText("Slow", R"({ "children": [
    { "components": { "Camera": {}, "CameraSizer": {}, "SpriteButtonListener": {} } },
    { "name": "Time", "use": "Tools/time_scale" }]})")
      ->Instantiate();
  driver.Step(2);
  const auto report = [&](engine::TouchPhase phase, float x) {
    engine::Input::Instance().ReportTouch(0, phase,
                                          engine::Camera::FromBackToFront().front()->ToScreen({x, 0}));
    driver.Step();
  };
  constexpr float slowest = 0.1f, rightEnd = 2.3f;  // the slider starts there, at full speed
  report(engine::TouchPhase::Began, rightEnd);
  for (const float x : {2.2f, 1.8f, 0.0f, -0.1f}) report(engine::TouchPhase::Moved, x);
  EXPECT_NEAR(loop.TimeScale, (slowest + 1) / 2, 0.03f) << "the finger is in the middle of the slider";
  report(engine::TouchPhase::Moved, -9);
  report(engine::TouchPhase::Ended, -9);
  EXPECT_FLOAT_EQ(loop.TimeScale, slowest);
  Tap("Time/Fast");
  EXPECT_FLOAT_EQ(loop.TimeScale, 5);
  loop.ClearScene();
  EXPECT_FLOAT_EQ(loop.TimeScale, 1);
}

}  // namespace
}  // namespace game
