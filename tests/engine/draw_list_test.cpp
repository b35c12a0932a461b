// Draw order, and number of draw calls.
#include "engine/draw_list.h"

#include <gtest/gtest.h>

#include "engine/null_renderer.h"

namespace engine {
namespace {

// Records the draw calls as text, such as "p1:ab": the number of the texture page, and a letter for each quad
// (the x of its first corner). "clip7" begins a clip area that is 7 pixels wide, and "-" ends it.
class Recorder : public NullRenderer {
 public:
  std::string Log;
  void SetClip(const PixelRect* clip) override {
    if (clip) Log += "clip" + std::to_string(clip->Width) + " ";
    if (!clip && !Log.empty() && Log.back() != '-') Log += "-";
  }
  void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) override {
    NullRenderer::Draw(page, vertices, indices);
    Log += "p" + std::to_string(int(page)) + ":";
    for (size_t i = 0; i < indices.size(); i += 6) Log += char(vertices[size_t(indices[i])].Position.x);
    Log += " ";
  }
};

struct DrawListTest : testing::Test {
  DrawList List;
  Recorder Target;

  // Adds a quad. Quads with the same `y` overlap.
  void Add(char name, DrawOrder order, int page = 1, float y = 0) {
    Vertex* corners = List.AddQuads(order, Texture(page), 1);
    for (int i = 0; i < 4; ++i) corners[i].Position = {i % 3 ? 1000 : name, i < 2 ? y : y + 1};
  }
  std::string DrawCalls() {
    Target.Log.clear();
    List.Sort({1000, 1000});
    List.Draw(Target);
    return Target.Log;
  }
};

TEST_F(DrawListTest, SortsByLayerOrderDepthAndInsertion) {
  Add('f', {Layer::UI, -5, 0});
  Add('e', {Layer::Map, 2, 0});
  Add('d', {Layer::Map, 1, -3});
  Add('b', {Layer::Map, 1, 0});
  Add('c', {Layer::Map, 1, 0.00001f});  // the same depth, except for rounding errors
  Add('a', {Layer::Map, -1, -9});
  EXPECT_EQ(DrawCalls(), "p1:abcdef -");
  List.Clear();
  Add('x', {});
  EXPECT_EQ(DrawCalls(), "p1:x -") << "nothing may remain of the previous frame";
}

TEST_F(DrawListTest, DrawsGroupsTogether) {
  Add('z', {Layer::UI, 5, 0});
  List.BeginGroup({Layer::UI, 3, 0});
  Add('c', {Layer::Dialogs, 9, 0});
  List.BeginGroup({Layer::Default, 0, 0});
  Add('b', {Layer::Dialogs, 100, 0});
  List.EndGroup();
  List.EndGroup();
  Add('a', {Layer::UI, 2, 0});
  EXPECT_EQ(DrawCalls(), "p1:abcz -");
}

TEST_F(DrawListTest, NeighboursWithTheSamePageAndClipShareADrawCall) {
  const PixelRect narrow{0, 0, 7, 7};
  Add('a', {}, 1);
  Add('b', {}, 2);
  List.SetClip(&narrow);
  Add('c', {}, 2);
  List.AddTriangles({}, Texture(2), std::vector<Vertex>{{{'d', 0}, {}}, {}, {}},
                    std::vector<uint16_t>{0, 1, 2});
  List.AddTriangles({}, Texture(2), std::vector<Vertex>(3), {});  // draws nothing
  List.SetClip(nullptr);
  Add('e', {}, 2);
  EXPECT_EQ(DrawCalls(), "p1:a p2:b clip7 p2:cd -p2:e -");
  EXPECT_EQ(Target.TriangleCount, 9);
}

TEST_F(DrawListTest, OnlyOverlappingItemsNeedAnotherDrawCall) {
  Add('a', {}, 1);
  Add('b', {}, 2);
  Add('c', {}, 1, 5);  // next to b
  Add('d', {}, 2, 5);
  Add('e', {}, 1);  // covers b
  EXPECT_EQ(DrawCalls(), "p1:ac p2:bd p1:e -");
  Add('f', {}, 1, 500);  // only overlaps with g; joins the first call, so that g can join the second
  Add('g', {}, 2, 500);
  EXPECT_EQ(DrawCalls(), "p1:acf p2:bdg p1:e -");
}

TEST_F(DrawListTest, LeavesOutWhatAnOpaqueColourHides) {
  // Returns whether a quad is drawn behind a rectangle that starts at the upper left corner of the screen.
  // `u`: texture coordinate of the right corners of the rectangle; the others are 0.
  const auto isDrawnBehind = [this](float width, uint8_t alpha, float u) {
    List.Clear();
    Add('a', {});
    Vertex* corners = List.AddQuads({}, Texture(2), 1);
    for (int i = 0; i < 4; ++i) {
      corners[i].Position = {i % 3 ? width : 0, i < 2 ? 0 : 1000};
      corners[i].Color.A = alpha;
      corners[i].TexCoord.x = i % 3 ? u : 0;
    }
    return DrawCalls().starts_with("p1:a");
  };
  EXPECT_FALSE(isDrawnBehind(1000, 255, 0));
  EXPECT_TRUE(isDrawnBehind(999, 255, 0)) << "the quad is visible beside the rectangle";
  EXPECT_TRUE(isDrawnBehind(1000, 254, 0)) << "the quad is visible through the rectangle";
  EXPECT_TRUE(isDrawnBehind(1000, 255, 1)) << "the picture of the rectangle may have holes";
}

}  // namespace
}  // namespace engine
