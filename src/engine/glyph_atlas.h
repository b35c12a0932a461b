// Cache of glyphs on the graphics card. Each glyph is drawn once per size.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/atlas.h"
#include "engine/fonts.h"

namespace engine {

// Draws glyphs when they are first used, and keeps them on texture pages. If there is no room for a new
// glyph, the least recently used ones are removed. Another page is added only if all glyphs are on the
// screen.
class GlyphAtlas {
 public:
  explicit GlyphAtlas(Renderer& renderer)
      : _renderer(renderer), _atlas(renderer, IsSmallScreen(renderer.WindowSize()) ? 1024 : 2048) {}

  struct Glyph {
    TextureRegion Region;
    // Distances from the pen position to the left edge, and from the baseline up to the upper edge.
    int Left = 0, Top = 0;
    uint32_t LastUsedFrame = 0;
  };
  // Returns the glyph of a letter. `outline`: returns the thicker shape for the letter's outline and shadow
  // instead. If the glyph has no page, there is nothing to draw. Call this in each frame that draws the
  // glyph, because unused glyphs are removed.
  const Glyph& Get(const Fonts::GlyphInfo& letter, int emPixels, bool outline);

  // Called after each frame. If there are several pages, removes glyphs that haven't been drawn for a few
  // seconds.
  void EndFrame();
  // Removes all glyphs. They are drawn again when they are needed.
  void Clear() { RemoveUnused(0); }
  // Draws the most common glyphs before they are needed, a few per call. Called once per frame. `unitPixels`:
  // number of pixels per unit of TextStyle::Size.
  void WarmUp(float unitPixels);
  int PageCount() const { return _atlas.PageCount(); }

 private:
  void Draw(Glyph& glyph, const Fonts::GlyphInfo& letter, int emPixels, bool outline);
  bool MakeRoom();
  void RemoveUnused(uint32_t framesUnused);

  Renderer& _renderer;
  Atlas _atlas;
  std::unordered_map<uint64_t, Glyph> _glyphs;
  uint32_t _frame = 1;
  size_t _warmedCount = 0;
};

}  // namespace engine
