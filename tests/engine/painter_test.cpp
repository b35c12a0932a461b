// Drawing a scene without a screen: which triangles are drawn, where, and in what order.
#include "engine/painter.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>
#include <utility>

#include "engine/clip_area.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/mesh.h"
#include "engine/null_renderer.h"
#include "engine/sorting_group.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"

namespace engine {
namespace {

// Records everything that is drawn.
class Recorder : public NullRenderer {
 public:
  using NullRenderer::NullRenderer;
  std::vector<Vertex> Vertices;
  std::vector<int> Indices;  // of each draw call, into its own vertices
  std::vector<PixelRect> Clips;
  void SetClip(const PixelRect* clip) override {
    if (clip) Clips.push_back(*clip);
  }
  void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) override {
    NullRenderer::Draw(page, vertices, indices);
    Vertices.insert(Vertices.end(), vertices.begin(), vertices.end());
    Indices.insert(Indices.end(), indices.begin(), indices.end());
  }
  // Returns the red channels of all quads, in draw order.
  std::vector<int> DrawnReds() const {
    std::vector<int> order;
    for (size_t i = 0; i < Vertices.size(); i += 4) order.push_back(Vertices[i].Color.R);
    return order;
  }
};

struct PainterTest : testing::Test {
  Loop GameLoop;
  Recorder Target{PixelSize{100, 200}};
  Painter ScenePainter{Target};
  Camera& MainCamera = Node::Make("Camera").Add<Camera>();

  static constexpr float PixelsPerUnit = 10;
  PainterTest() { MainCamera.HalfHeight = 200 / PixelsPerUnit / 2; }

  // Creates a sprite, one unit wide. `grey`: number from 0 to 255 that identifies the sprite in the tests,
  // stored in the red channel of its colour.
  Sprite& MakeSquare(Node* parent, int grey, Vec2 at = {0, 0}) {
    Node& node = Node::Make("Square", parent);
    node.SetPosition(at);
    Sprite& sprite = node.Add<Sprite>();
    sprite.Picture = Picture("items/cube_red");
    sprite.Size = {1, 1.12f};
    sprite.Color = Color{float(grey) / 255, 0, 0, 1};
    return sprite;
  }
  void Draw() {
    Target.Vertices.clear();
    Target.Indices.clear();
    Target.Clips.clear();
    Target.Present();
    ScenePainter.Draw();
  }
};

TEST_F(PainterTest, DrawsWhatTheCameraSees) {
  MainCamera.Host().SetPosition(Vec2(1, 0));
  MakeSquare(nullptr, 1, {1, 2});  // two units above the middle of the screen
  MakeSquare(nullptr, 2, {50, 0});
  MakeSquare(nullptr, 3).Host().SetActive(false);
  MakeSquare(nullptr, 4).SetEnabled(false);
  Draw();
  ASSERT_EQ(Target.Vertices.size(), 4u);
  const Vec2 middle = (Target.Vertices[0].Position + Target.Vertices[2].Position) / 2.0f;
  EXPECT_NEAR(middle.x, 50, 0.5f);
  EXPECT_NEAR(middle.y, 100 - 2 * PixelsPerUnit, 0.5f);
  EXPECT_LT(Target.Vertices[0].Position.y, Target.Vertices[2].Position.y) << "the upper edge comes first";
}

TEST_F(PainterTest, ACardSeenEdgeOnHasNoWidth) {
  MakeSquare(nullptr, 1).Host().SetRotation({0, 90, 0});
  Draw();
  ASSERT_EQ(Target.Vertices.size(), 4u);
  EXPECT_NEAR(Target.Vertices[0].Position.x, Target.Vertices[1].Position.x, 0.01f);
}

TEST_F(PainterTest, EachCameraDrawsItsLayers) {
  MakeSquare(nullptr, 1).Host().Layer = Layer::Dialogs;
  MainCamera.Layers = {Layer::Map};
  Draw();
  EXPECT_TRUE(Target.Vertices.empty());
  Node::Make("Front").Add<Camera>().Layers = {Layer::Dialogs};
  Draw();
  EXPECT_EQ(Target.Vertices.size(), 4u);
}

TEST_F(PainterTest, GroupsAndClipsSubtrees) {
  Node& list = Node::Make("List");
  list.Order = 5;
  list.Add<SortingGroup>();
  ClipArea& clip = list.Add<ClipArea>();
  clip.Size = {4, 2};
  MakeSquare(&list, 2).Host().Order = 100;
  Node& inner = Node::Make("Inner", &list);
  inner.Add<ClipArea>().Size = {1, 30};
  MakeSquare(&inner, 1).Host().Order = -3;
  MakeSquare(nullptr, 9).Host().Order = 6;
  Draw();
  EXPECT_EQ(Target.DrawnReds(), (std::vector{1, 2, 9}));
  EXPECT_EQ(Target.Clips, (std::vector<PixelRect>{{45, 90, 10, 20}, {30, 90, 40, 20}}));
  clip.Offset.x = 100;
  Draw();
  EXPECT_EQ(Target.DrawnReds(), std::vector{9}) << "nothing is drawn in an empty area";
}

TEST_F(PainterTest, MeshesLeaveOutInvalidTriangles) {
  Mesh& mesh = Node::Make("Mesh").Add<Mesh>();
  mesh.Points = {{{0, 0}}, {{1, 0}}, {{0, 1}}};
  mesh.Triangles = {0, 1, 3, 2, 1, 0};
  Draw();
  EXPECT_EQ(Target.Indices, (std::vector{2, 1, 0}));
}

TEST_F(PainterTest, NineSlicesKeepTheirEdges) {
  Sprite& panel = Node::Make("Panel").Add<Sprite>();
  panel.Picture = Picture("ui/panel");
  const Margins edges = panel.Picture.Margins();
  // Draws the panel, and returns the horizontal positions of its corners, from left to right.
  const auto columns = [&] {
    Draw();
    std::set<float> positions;
    for (const Vertex& corner : Target.Vertices) positions.insert(corner.Position.x);
    return std::vector(positions.begin(), positions.end());
  };
  // Returns the width of the panel's left edge in units.
  const auto leftEdge = [&] { return (columns().at(1) - columns().at(0)) / PixelsPerUnit; };
  for (const Vec2 size : {Vec2(6, 4), Vec2(9, 7)}) {
    panel.Size = size;
    EXPECT_NEAR(leftEdge(), edges.Left * DesignScale().FrameScale, 0.001f);
    ASSERT_EQ(Target.Vertices.size(), 9u * 4);
    EXPECT_NEAR(columns().front(), 50 - size.x / 2 * PixelsPerUnit, 0.01f);
  }
  DesignSpace& space = panel.Host().Add<DesignSpace>();
  space.Space = Space::Map;
  EXPECT_NEAR(leftEdge(), edges.Left * space.Scale().FrameScale, 0.001f);
  panel.Size.y = (edges.Top + edges.Bottom) / 2;
  EXPECT_NEAR(leftEdge(), edges.Left / 2, 0.001f) << "a low panel must have thinner edges";
}

TEST_F(PainterTest, LettersWithADefaultPoseStayInPlace) {
  Label& label = Node::Make("Label").Add<Label>();
  label.SetText("Well played!");
  MainCamera.HalfHeight = 2;
  Draw();
  const std::vector<Vertex> rest = Target.Vertices;
  label.Poses.resize(12);
  Draw();
  ASSERT_EQ(Target.Vertices.size(), rest.size());
  for (size_t i = 0; i < rest.size(); ++i)
    EXPECT_NEAR(Length(Target.Vertices[i].Position - rest[i].Position), 0, 0.01f);
}

TEST_F(PainterTest, LabelsShrinkOrWrapToFit) {
  Label& label = Node::Make("Label").Add<Label>();
  const TextStyle style = *TextStyle::Find("Title on green");
  label.SetStyle(style);
  label.SetText("Wide enough");
  const float width = label.TextWidth();
  EXPECT_NEAR(width / style.Size, 5.5f, 0.2f) << "11 letters, each about half an em wide";
  label.Width = width * 0.8f;
  EXPECT_NEAR(label.TextWidth(), width * 0.8f, 0.08f);
  label.Lines = 0;
  label.MinScale = 1;
  EXPECT_EQ(label.LineCount(), 2);
  Draw();
  EXPECT_EQ(Target.Vertices.size(), 10u * 3 * 4) << "letter, outline and shadow; nothing for the space";
}

TEST_F(PainterTest, LabelsFollowTheLanguage) {
  Label& label = Node::Make("Label").Add<Label>();
  label.SetTerm("Dialog_PrelevelDialog_PlayButton");
  EXPECT_EQ(label.Text(), "Play");
  ASSERT_TRUE(SetLanguage("de"));
  EXPECT_EQ(label.Text(), "Spielen");
  EXPECT_EQ(label.Layout().Positions.size(), 7u) << "each letter needs a new position";
  EXPECT_FALSE(SetLanguage("xx"));
  SetLanguage("en");
}

TEST_F(PainterTest, LabelsShowTheMarkupInPlainTexts) {
  Label& label = Node::Make("Label").Add<Label>();
  label.SetPlain("<size=80%>");
  EXPECT_EQ(label.Layout().Positions.size(), 10u);
}

TEST_F(PainterTest, SpacesBetweenScriptsHaveTheSameWidth) {
  Label& label = Node::Make("Label").Add<Label>();
  label.SetPlain("mean おはよう");
  const float width = label.TextWidth();
  label.SetPlain("おはよう mean");
  EXPECT_FLOAT_EQ(label.TextWidth(), width);
}

TEST_F(PainterTest, TemplatesReportErrorsInSpritesAndLabels) {
  const auto errors = [](const char* text) { return Template::FromText("t", text)->FindErrors().size(); };
  EXPECT_EQ(errors(R"({"sprite": {"picture": "ui/panel", "size": [2, 1], "color": "#FF000080"}})"), 0u);
  EXPECT_EQ(errors(R"({"sprite": {"picture": "ui/panell"}})"), 1u);
  EXPECT_EQ(errors(R"({"label": {"text": "18", "style": "Title on green", "align": "Left"}})"), 0u);
  EXPECT_EQ(errors(R"({"label": {"text": "Dialog_NoSuchKey", "style": "Titel"}})"), 2u);
  GameLoop.Step(false);  // removes the copies that FindErrors has made
}

TEST_F(PainterTest, CamerasConvertBetweenTheWorldAndTheWindow) {
  Camera::SetWindowSize({100, 200});
  MainCamera.Host().SetPosition(Vec2(3, -1));
  EXPECT_EQ(MainCamera.ToWorld({50, 100}), Vec2(3, -1));
  EXPECT_EQ(MainCamera.ToWorld({100, 200}), Vec2(8, 9));
  EXPECT_EQ(MainCamera.ToScreen({8, 9}), Vec2(100, 200));
  EXPECT_EQ(MainCamera.Width(), 10);
  Camera::SetWindowSize({0, 0});
  EXPECT_EQ(MainCamera.Width(), 10) << "a hidden window must keep its last size";
}

TEST_F(PainterTest, SkipsFramesThatLookLikeTheLastOne) {
  Sprite& square = MakeSquare(nullptr, 1);
  const auto frames = [this](int count) {
    Target.Vertices.clear();
    for (int i = 0; i < count; ++i) ScenePainter.DrawFrame();
    return int(Target.Vertices.size()) / 4;  // each frame draws one quad
  };
  frames(100);
  EXPECT_EQ(frames(100), 0);
  square.Host().SetPosition(Vec2(0.01f, 0));  // a tenth of a pixel
  EXPECT_EQ(frames(3), 0);
  EXPECT_EQ(frames(100), 1) << "small movements must be drawn in the end";
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"place", [&] { square.Host().SetPosition(Vec2(0.1f, 0)); }},
      {"colour", [&] { square.Color = White; }},
      {"background", [&] { MainCamera.Background = White; }},
      {"content of a page", [&] { Target.Update(Texture{1}, 0, 0, Image(1, 1)); }}};
  for (const auto& [what, change] : changes) {
    change();
    EXPECT_EQ(frames(1), 1) << what;
    EXPECT_EQ(frames(100), 0) << what;
  }
  ScenePainter.ForceRedraw();
  EXPECT_GT(frames(100), 1) << "a window that was covered must be redrawn";
}

TEST_F(PainterTest, LargePicturesAreUnloadedWhenTheyAreNoLongerShown) {
  // Draws frames until no picture is loaded, for a minute at most.
  const auto waitUntilUnloaded = [this] {
    for (int i = 0; i < 3600 && ScenePainter.Pages().LoadedPageCount() > 0; ++i) ScenePainter.DrawFrame();
  };
  for (const Picture picture :
       {Picture("backgrounds/level_001"), Picture::FromImage("photo 1", Image(100, 100))}) {
    SCOPED_TRACE(picture.Name());
    Sprite& background = Node::Make("Background").Add<Sprite>();
    background.Picture = picture;
    for (int i = 0; i < 2; ++i) {
      background.SetEnabled(true);
      ScenePainter.DrawFrame();
      EXPECT_EQ(ScenePainter.Pages().LoadedPageCount(), 1);
      background.SetEnabled(false);
      waitUntilUnloaded();
      EXPECT_EQ(ScenePainter.Pages().LoadedPageCount(), 0);
    }
  }
}

}  // namespace
}  // namespace engine
