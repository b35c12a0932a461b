// Letters as they lie on the graphics card, drawn once for each size.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/atlas.h"
#include "engine/fonts.h"

namespace engine {

class GlyphAtlas {
 public:
  explicit GlyphAtlas(Renderer& renderer)
      : _renderer(renderer), _atlas(IsSmallScreen(renderer.WindowSize()) ? 1024 : 2048) {}

  struct Glyph {
    PagePart Part;
    int Left = 0, Top = 0;  // as in Fonts::Shape
  };
  // The letter itself, or the wider shape that makes its outline and its shadow. No page: nothing to draw.
  const Glyph& Get(const Fonts::Found& letter, int emPixels, bool outline);

  // Starts afresh when very many letters have come together. Call it between frames only.
  void Trim();
  // Draws a few of the letters and digits that every screen needs ahead of their first use, until all are
  // there. `unitPixels` is one unit of the screen designs in pixels.
  void WarmUp(float unitPixels);

 private:
  Renderer& _renderer;
  Atlas _atlas;
  std::unordered_map<uint64_t, Glyph> _glyphs;
  int _warmed = 0;
};

}  // namespace engine
