// Interface to the graphics card: draws textured triangles, clipped to a rectangle, and nothing else.
//
// Colours are premultiplied, on pages (textures) and in vertices, and there is only one blend mode. A vertex
// colour with alpha 0 adds light instead of covering what lies below. Positions are in pixels from the upper
// left corner of the target.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/image.h"
#include "engine/math.h"
#include "engine/pixel_size.h"

namespace engine {

struct VertexColor {
  uint8_t R = 255, G = 255, B = 255, A = 255;
  VertexColor() = default;
  // Converts a colour to premultiplied form. `additive`: whether the colour adds light instead of covering
  // what lies below.
  explicit VertexColor(Color color, bool additive = false);
  bool operator==(const VertexColor&) const = default;
};

struct Vertex {
  Vec2 Position;
  VertexColor Color;
  Vec2 TexCoord{0, 0};  // from 0 to 1
};

// A texture page on the graphics card. Triangles without a page (None) are drawn in plain colours.
enum class Texture : uint32_t { None };

class Renderer {
 public:
  virtual ~Renderer() = default;

  // Opens a window and returns its renderer. If no window can be opened, logs an error and returns null.
  // `fitsDisplay`: scales the window to suit the display; `size` is then the size for a full HD display.
  static std::unique_ptr<Renderer> CreateForWindow(const std::string& title, PixelSize size,
                                                   bool fitsDisplay = false);
  // Creates a renderer without a window, for images that are read back. Returns null if that is impossible on
  // this machine.
  static std::unique_ptr<Renderer> CreateOffscreen(PixelSize size);

  // Size of the current render target: the screen or a texture page.
  virtual PixelSize Size() const = 0;
  // Size of the window in pixels. Positions of touches use the same unit.
  virtual PixelSize WindowSize() const = 0;
  // Sets the size at which the screen is rendered, before it is scaled to the window. The window's own size
  // is used for {0, 0} and for sizes that the graphics card doesn't support. When the window is resized, the
  // render size changes in proportion.
  virtual void SetRenderSize(PixelSize size) = 0;
  // Adapts the render size to the window's current size.
  virtual void FitToWindow() {}

  // Whether texture pages store pixels. If not, they only have a size, and no pictures need to be loaded.
  virtual bool HasPixels() const = 0;
  // Create a texture page, either transparent or with the content of an image.
  virtual Texture CreatePage(PixelSize size) = 0;
  virtual Texture CreatePage(const Image& image) = 0;
  // Copies an image to a position on a texture page.
  void Update(Texture page, int x, int y, const Image& image) {
    ++_pageUpdates;
    CopyToPage(page, x, y, image);
  }
  // Number of calls to Update. When it changes, the same triangles may look different, so the frame must be
  // drawn again.
  int PageUpdates() const { return _pageUpdates; }
  // Creates a texture page that can be a render target. It is drawn without blending, so it has to be opaque.
  virtual Texture CreateTarget(PixelSize size) = 0;
  virtual void Destroy(Texture page) = 0;

  // Sets the render target for everything that is drawn from now on; None for the screen. Also removes the
  // clip rectangle.
  virtual void SetTarget(Texture target) = 0;
  virtual void Clear(Color color) = 0;
  // Sets the clip rectangle for everything that is drawn from now on; null for none.
  virtual void SetClip(const PixelRect* clip) = 0;
  // Draws triangles, with three indices each.
  virtual void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) = 0;
  // Shows everything that has been drawn since the last call.
  virtual void Present() = 0;
  // Both copy pixels back from the graphics card: either the current render target, or a part of a texture
  // page.
  virtual Image Read() = 0;
  virtual Image Read(Texture page, PixelRect part) = 0;

  // Recreates the renderer after the graphics context was lost. All texture pages and render targets become
  // invalid.
  virtual void Reset() = 0;

 private:
  virtual void CopyToPage(Texture page, int x, int y, const Image& image) = 0;

  int _pageUpdates = 0;
};

}  // namespace engine
