// Placement of glyphs and other small images on texture pages.
#include "engine/atlas.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/glyph_atlas.h"
#include "engine/null_renderer.h"
#include "engine/random.h"

namespace engine {
namespace {

bool Overlap(const TextureRegion& a, const TextureRegion& b) {
  return a.Page == b.Page && a.Pixels.X < b.Pixels.X + b.Pixels.Width &&
         b.Pixels.X < a.Pixels.X + a.Pixels.Width && a.Pixels.Y < b.Pixels.Y + b.Pixels.Height &&
         b.Pixels.Y < a.Pixels.Y + a.Pixels.Height;
}

TEST(Atlas, ReusesFreePlaces) {
  NullRenderer renderer;
  constexpr int pageSize = 100;
  Atlas atlas(renderer, pageSize);
  std::vector<TextureRegion> parts;
  Random random(1);
  for (int i = 0; i < 3000; ++i) {
    if (parts.size() > 30) {
      const auto part = parts.begin() + random.Range(0, int(parts.size()));
      atlas.Remove(*part);
      parts.erase(part);
    }
    const int maxWidth = i % 500 ? pageSize / 4 : pageSize * 3 / 2;  // a few images are wider than a page
    const TextureRegion added = atlas.Add(Image(random.Range(1, maxWidth), random.Range(1, pageSize / 4)));
    for (const TextureRegion& other : parts) ASSERT_FALSE(Overlap(added, other)) << i;
    EXPECT_LE(added.Max.x, 1);
    EXPECT_LE(added.Max.y, 1);
    parts.push_back(added);
  }
  EXPECT_LE(atlas.PageCount(), 4) << "30 small images fill about half a page";
  for (const TextureRegion& part : parts) atlas.Remove(part);
  EXPECT_EQ(renderer.PageCount(), 0u);
}

// Makes the atlas draw glyphs at their real size, not as single pixels.
class PixelRenderer : public NullRenderer {
 public:
  using NullRenderer::NullRenderer;
  bool HasPixels() const override { return true; }
};

TEST(GlyphAtlas, KeepsVisibleGlyphs) {
  PixelRenderer renderer(PixelSize{360, 640});
  GlyphAtlas atlas(renderer);
  // Draws a frame with `count` Chinese characters, 60 pixels tall. Returns the number of new glyphs.
  const auto draw = [&](int first, int count) {
    const int updatesBefore = renderer.PageUpdates();
    for (int i = first; i < first + count; ++i)
      atlas.Get(Fonts::Instance().Find(char32_t(0x4E00 + i), false), 60, false);
    atlas.EndFrame();
    return renderer.PageUpdates() - updatesBefore;
  };
  for (int scene = 0; scene < 8; ++scene) {
    EXPECT_EQ(draw(scene * 100, 100), 100);
    for (int frame = 0; frame < 20; ++frame) EXPECT_EQ(draw(scene * 100, 100), 0);
  }
  EXPECT_EQ(atlas.PageCount(), 1);
  draw(0, 800);
  EXPECT_GT(atlas.PageCount(), 1);
  EXPECT_EQ(draw(0, 800), 0) << "visible glyphs must be kept, even on several pages";
  for (int frame = 0; frame < 3600 && atlas.PageCount() > 1; ++frame) draw(0, 10);
  EXPECT_EQ(atlas.PageCount(), 1) << "glyphs that are no longer used must be removed within a minute";
}

}  // namespace
}  // namespace engine
