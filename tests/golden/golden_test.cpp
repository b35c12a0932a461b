// Compares pictures drawn by the game with those beside this file. This is a separate program, because
// graphics drivers keep memory that the leak check of the other tests would report.
#include <gtest/gtest.h>

#include <filesystem>

#include "board/level.h"
#include "data/inventory_item_type.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/design_space.h"
#include "engine/loop.h"
#include "engine/mesh.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "engine/read_file.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "play/booster_manager.h"
#include "support/board_fixture.h"
#include "support/map_fixture.h"

extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr PixelSize ScreenSize{360, 640};
constexpr float HeightPerWidth = 640.0f / 360;

// Draws the game, and compares the screen with a stored picture. Allows small differences in a few pixels,
// because other versions of the graphics drivers may round differently.
void CompareWithPicture(Renderer& screen, Painter& painting, const std::string& name) {
  painting.Draw();
  const Image drawn = screen.Read();
  const fs::path file = fs::path(GOLDEN_FOLDER) / (name + ".png");
  const auto golden = Image::DecodeUntrusted(ReadFile(file.string()).value_or(""));
  constexpr int visibleDifference = 16, maxDifferentValues = 400;  // a pixel has four values, up to 255
  int different = 0;
  const bool sameSize = golden && golden->Width == drawn.Width && golden->Height == drawn.Height;
  for (size_t i = 0; sameSize && i < drawn.Pixels.size(); ++i)
    different += std::abs(drawn.Pixels[i] - golden->Pixels[i]) > visibleDifference;
  if (sameSize && different < maxDifferentValues) return;
  const fs::path now = fs::temp_directory_path() / (name + ".png");
  drawn.SavePng(now.string());
  ADD_FAILURE() << name << " looks different (" << different << " values): see " << now
                << ". If it is correct, replace " << file;
}

// --- Single elements ---

struct GoldenTest : testing::Test {
  std::unique_ptr<Renderer> Screen = Renderer::CreateOffscreen(ScreenSize);
  Loop Running;
  std::unique_ptr<Painter> Painting;
  Camera* View = nullptr;

  void SetUp() override {
    ASSERT_TRUE(Screen) << "this machine can't draw without a screen";
    Painting = std::make_unique<Painter>(*Screen);
    View = &Node::Make("Camera").Add<Camera>();
    View->Background = {0.4f, 0.28f, 0.38f, 1};
  }

  // Sets the width of the screen in units, as in dialogs, where a phone is 8 wide.
  void SetScreenWidth(float units) { View->HalfHeight = units * HeightPerWidth / 2; }
  Node& Show(const char* text) { return Template::FromText("Golden", text)->Instantiate(); }

  // Compares the screen with a stored picture, then does so again after the graphics card has lost all data.
  void Compare(const std::string& name) {
    for (int i = 0; i < 2; ++i) {
      Running.Step(false);
      CompareWithPicture(*Screen, *Painting, name);
      Painting->Reset();
    }
  }
};

// Draws 81 cubes side by side, without gaps or seams, over a background that fills the screen.
TEST_F(GoldenTest, Board) {
  Node& board = Show(R"({"sprite": {"picture": "backgrounds/level_001", "size": [7, 12.444]}})");
  constexpr const char* colors[] = {"yellow", "red", "blue", "green", "purple"};
  for (int i = 0; i < 81; ++i) {
    Node& cube = Node::Make("Cube", &board);
    cube.SetScale(0.74f);
    cube.SetPosition(Vec2(i % 9 - 4, i / 9 - 4) * 0.74f);
    cube.Order = 1;
    cube.Add<Sprite>().Picture = Picture(std::string("items/cube_") + colors[(i / 3 + i) % 5]);
  }
  Compare("board");
}

// Draws a dialog. The edges of its panel and buttons must be equally thick, and its text must be sharp.
TEST_F(GoldenTest, Dialog) {
  SetScreenWidth(8);
  Show(R"({"components": {"DesignSpace": {"Space": "Dialog"}}, "children": [
    {"at": [0, 0.75], "sprite": {"picture": "ui/panel", "size": [7, 6.2]}},
    {"at": [0, 3.83], "sprite": {"picture": "ui/ribbon_red", "size": [5.6, 0.97]}},
    {"at": [0, 3.93], "label": {"text": "Schon so spät?", "style": "Title on red", "width": 4.6}},
    {"at": [3.38, 3.73], "sprite": {"picture": "ui/button_close", "size": [0.96, 0.96]}},
    {"at": [0, 2.5], "label": {"text": "Five cubes make a <color=#CA2A39>rocket</color>. It clears a whole row.",
                               "style": "Text", "width": 6, "lines": 3}},
    {"at": [0, 0.9], "sprite": {"picture": "ui/panel_inset", "size": [6.1, 1.3]}},
    {"at": [-2, 0.9], "label": {"text": "18", "style": "Number"}},
    {"at": [0.8, 0.9], "label": {"text": "もう行っちゃう？", "style": "Label on wood", "width": 3.4}},
    {"at": [0, -0.4], "sprite": {"picture": "ui/button_blue", "size": [3.2, 0.92]}},
    {"at": [0, -0.35], "label": {"text": "Выйти из игры", "style": "Label on blue", "width": 2.8}},
    {"at": [0, -1.6], "sprite": {"picture": "ui/button_green", "size": [4.3, 1.2]}},
    {"at": [0, -1.54], "label": {"text": "Play", "style": "Title on green", "width": 3.9}}]})");
  Compare("dialog");
}

// Shows parts of the dialog kit. The upper half contains parts for dialogs, the lower half those for lists
// and prizes.
TEST_F(GoldenTest, Kit) {
  SetScreenWidth(8);
  Show(R"({"components": {"DesignSpace": {"Space": "Dialog"}}, "children": [
    {"use": "Kit/panel", "at": [0, 3], "sprite": {"size": [7, 7]}},
    {"use": "Kit/ribbon_purple", "at": [0, 6.48], "set": {"Title": {"label": {"text": "Dialog_EgoDialog_Title"}}}},
    {"use": "Kit/button_close", "at": [3.38, 6.38]},
    {"use": "Kit/sun_rays", "at": [-2.2, 4.8], "set": {"Rays": {"sprite": {"size": [2.4, 2.4], "color": "#FFFFFF"}}}},
    {"use": "Kit/star", "at": [-2.2, 4.8], "scale": 0.7},
    {"use": "Kit/star", "at": [-0.7, 4.8], "scale": 0.7, "set": {"Star": {"active": false}}},
    {"use": "Kit/booster_slot", "at": [1, 4.7], "scale": 0.9, "set": {
      "Free/Picture": {"sprite": {"picture": "items/bomb"}}, "Free/Count/Number": {"label": {"text": "12"}}}},
    {"use": "Kit/button_round", "at": [2.6, 4.9], "scale": 0.9, "set": {"Picture": {"sprite": {"picture": "ui/icon_sound"}},
      "Off": {"active": true}, "Name": {"label": {"text": "Dialog_SettingsDialog_SoundLabel"}}}},
    {"use": "Kit/button_price", "at": [-1, 2.9], "sprite": {"size": [4.2, 1.2]}, "set": {
      "Group/Text": {"label": {"text": "Refill"}}, "Group/Price": {"label": {"text": "1,100"}}}},
    {"use": "Kit/toggle", "at": [2.2, 2.9]},
    {"use": "Kit/button_picture", "at": [-1.4, 1.7], "sprite": {"size": [3.6, 0.92]}, "set": {
      "Group/Picture": {"sprite": {"picture": "ui/icon_video"}},
      "Group/Text": {"label": {"text": "Dialog_EgoDialog_VideoButton"}}}},
    {"use": "Kit/button_red", "at": [1.9, 1.7], "sprite": {"size": [2.4, 0.92]}, "set": {
      "Text": {"label": {"text": "Dialog_QuitDialog_YesButton"}}}},
    {"use": "Kit/count_badge", "at": [3, 2.1], "set": {"Count": {"label": {"text": "3"}}}},
    {"use": "Kit/counter_coins", "at": [-1.7, 0.5], "set": {"Number": {"label": {"text": "1,250"}}}},
    {"use": "Kit/counter_lives", "at": [1.7, 0.5], "set": {"Icon/Lives": {"label": {"text": "4"}}, "Time": {"label": {"text": "24:59"}}}}]})");
  Show(R"({"components": {"DesignSpace": {"Space": "Map"}}, "scale": 0.78, "at": [0, -3.6], "children": [
    {"use": "Kit/tab", "at": [-3.27, 3.2], "set": {"Chosen": {"active": true}, "Other": {"active": false},
      "Chosen/Text": {"label": {"text": "Page_Leaderboard_PlayersTabLabel"}}}},
    {"use": "Kit/tab", "at": [0, 3.2], "set": {"Other/Text": {"label": {"text": "Page_Leaderboard_TeamsTabLabel"}}}},
    {"use": "Kit/row", "at": [0, 1.5], "set": {"Place": {"label": {"text": "4"}}, "Badge": {"sprite": {"picture": "ui/badge_3"}},
      "Name": {"label": {"text": "Robin"}}, "Line": {"label": {"text": "Teddy Bears"}},
      "Caption": {"label": {"text": "Page_Leaderboard_ScoreLabel"}}, "Value": {"label": {"text": "4288"}}}},
    {"use": "Kit/text_field", "at": [-2, -0.3], "set": {"Text": {"label": {"text": "Paw Patrons"}}}},
    {"use": "Kit/card", "at": [2.4, -2], "scale": 0.9, "set": {
      "Front/Picture": {"sprite": {"picture": "ui/heart"}}, "Front/Count": {"label": {"text": "+5"}}}}]})");
  Compare("kit");
}

// From the top left: a cube and its grey copy; a glow with and without additive blending; a mirrored duck
// that is tilted, and a duck that is turned around its vertical axis; a fan of rays; a cube cut in half; a
// small picture of the whole scene.
TEST_F(GoldenTest, Effects) {
  Node& all = Show(R"({"scale": 1.5, "children": [
    {"at": [-1.5, 3], "sprite": {"picture": "items/cube_red"}},
    {"name": "Grey", "at": [0, 3], "sprite": {"picture": "items/cube_red"}},
    {"at": [-1, 1.2], "sprite": {"picture": "effects/glow", "size": [2, 2], "color": "#FFC01E", "additive": true}},
    {"at": [1, 1.2], "sprite": {"picture": "effects/glow", "size": [2, 2], "color": "#FFC01E"}},
    {"at": [-1.5, -0.5], "turn": 30, "sprite": {"picture": "items/duck_1", "flipX": true}},
    {"at": [0, -0.5], "turn": [0, 60, 0], "sprite": {"picture": "items/duck_1"}},
    {"name": "Rays", "at": [1.5, -0.5], "components": {"Mesh": {}}},
    {"at": [-1.5, -2], "components": {"ClipArea": {"Size": [1, 1], "Offset": [0.5, 0]}},
     "sprite": {"picture": "items/cube_blue"}}]})");
  all.Find("Grey")->Get<Sprite>()->Picture = Picture("items/cube_red").Grey();
  Mesh& rays = *all.Find("Rays")->Get<Mesh>();
  rays.Points = {{{0, 0}, White}};
  for (int i = 0; i <= 12; ++i)
    rays.Points.push_back({{std::cos(float(i) / 6 * Pi) * 0.6f, std::sin(float(i) / 6 * Pi) * 0.6f},
                           {1, i % 2 ? 0.5f : 0.1f, 0, 0.9f}});
  for (int i = 1; i <= 12; ++i) rays.Triangles.insert(rays.Triangles.end(), {0, i, i + 1});
  Running.Step(false);

  Sprite& photo = Node::Make("Photo").Add<Sprite>();
  photo.Host().SetPosition(Vec2(1.5f, -4));
  photo.Picture = Painting->CaptureView("photo", *View);
  photo.Size = {2, 2 * HeightPerWidth};
  Compare("effects");
}

}  // namespace
}  // namespace engine

namespace game {
namespace {

// --- Whole screens ---

struct GoldenScenes : testing::Test {
  std::unique_ptr<engine::Renderer> Screen = engine::Renderer::CreateOffscreen(engine::ScreenSize);
  engine::FakeClock Clock;

  void SetUp() override {
    ASSERT_TRUE(Screen) << "this machine can't draw without a screen";
    engine::Camera::SetWindowSize(engine::ScreenSize);
    engine::Random::Seed(1);
  }
  void Compare(const std::string& name) {
    engine::Painter painting(*Screen);
    engine::CompareWithPicture(*Screen, painting, name);
  }
};

// Opens the dialog before the next level, and then the shop.
TEST_F(GoldenScenes, TheMapAndItsPages) {
  MapFixture map({.LevelsWon = 42, .Stars = 12});
  map.StepUntilSettled();
  Compare("map");
  map.Tap("Pages/Map/Bottom/LevelButton/Button");
  map.WaitForDialog("PrelevelDialog");
  Compare("prelevel");
  map.Press("Close");
  map.WaitForDialog("");
  map.Tap("BottomPanel/Shop");
  map.Step(60);
  Compare("shop");
}

TEST_F(GoldenScenes, ALevelAndItsEnd) {
  BoardFixture bench({.Board = "y r r r g b b\n"
                               "c1 ba y g b c2 d1\n"
                               "RH y BO y Dr g RV\n"
                               "b b g r y g b",
                      .Goals = {{"redcubegoal", 3}, {"duckgoal", 1}, {"crategoal", 2}},
                      .Stars = {10, 20, 30}});
  DialogManager dialogs;
  for (int no = 1; no < BoardFixture::DefaultLevelNo; ++no)
    bench.Data().Levels.SaveOrUpdateLevel(no, 1000, 3);
  bench.Data().Inventory.SetItemAmount(InventoryItemType::Anvil, 2, false, false);
  BoosterManager::Instance()->CheckLockStates();
  BoosterManager::Instance()->UpdateBoosterCounts();
  bench.Step(60);
  Compare("level");
  bench.Tap(2, 3);
  bench.StepUntilSettled();
  bench.Level().ShowWinDialog(false);
  DialogDriver().WaitForDialog("WinDialog");
  bench.Step(180);
  Compare("win");
}

}  // namespace
}  // namespace game
