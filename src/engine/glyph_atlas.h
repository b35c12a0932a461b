// Letters as they lie on the graphics card, drawn once for each size.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/atlas.h"
#include "engine/fonts.h"

namespace engine {

// Usually one page is enough: when it is full, letters that nobody has seen for the longest time make room.
class GlyphAtlas {
 public:
  explicit GlyphAtlas(Renderer& renderer)
      : _renderer(renderer), _atlas(IsSmallScreen(renderer.WindowSize()) ? 1024 : 2048) {}

  struct Glyph {
    PagePart Part;
    int Left = 0, Top = 0;  // as in Fonts::Shape
    uint32_t LastUse = 0;   // the frame that drew it last
  };
  // The letter itself, or the wider shape that makes its outline and its shadow. No page: nothing to draw.
  // Ask for it in each frame that draws it.
  const Glyph& Get(const Fonts::Found& letter, int emPixels, bool outline);

  // After each frame. When there are several pages, whatever wasn't drawn for some seconds goes.
  void Trim();
  // Lets go of the letters that weren't drawn for so many frames; 0: of all.
  void Forget(uint32_t framesUnused);
  // Draws a few of the letters and digits that every screen needs ahead of their first use, until all are
  // there. `unitPixels` is one unit of the screen designs in pixels.
  void WarmUp(float unitPixels);
  int PageCount() const { return _atlas.PageCount(); }

 private:
  bool MakeRoom();

  Renderer& _renderer;
  Atlas _atlas;
  std::unordered_map<uint64_t, Glyph> _glyphs;
  uint32_t _frame = 1;
  int _warmed = 0;
};

}  // namespace engine
