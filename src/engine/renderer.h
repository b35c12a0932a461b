// The only way to the screen: triangles with a page of pixels, a clip rectangle and nothing else.
//
// Everything is premultiplied, in pages and in vertex colours, and blended in one way; a vertex colour with
// alpha 0 adds light instead of covering. Places are pixels of the target from its upper left corner.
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
  // From a plain colour; additive ones add their light to what lies below.
  explicit VertexColor(Color color, bool additive = false);
  bool operator==(const VertexColor&) const = default;
};

struct Vertex {
  Vec2 Position;
  VertexColor Color;
  Vec2 Page{0, 0};  // place on the page, 0 to 1
};

// A page of pixels on the graphics card. None draws plain colours.
enum class Texture : uint32_t { None };

class Renderer {
 public:
  virtual ~Renderer() = default;

  // Opens a window of that size, or smaller if it has to fit on the display; null when this machine can show
  // none, which is reported.
  static std::unique_ptr<Renderer> ForWindow(const std::string& title, PixelSize size,
                                             bool fitsDisplay = false);
  // Draws without a screen, for pictures that are read back; null when that is impossible here.
  static std::unique_ptr<Renderer> ForPictures(PixelSize size);

  // Size of what is drawn to now: the screen, or the target.
  virtual PixelSize Size() const = 0;
  // Size of the window, in which touches are measured.
  virtual PixelSize WindowSize() const = 0;
  // Draws the screen at this size and stretches it to the window; {0, 0} draws at the window's own size, and
  // so does a size that the graphics card can't draw at. It changes with the window.
  virtual void SetScreenSize(PixelSize size) = 0;
  // Gives what is stretched the shape that the window has now.
  virtual void FollowWindow() {}

  // Whether pixels matter. When false, pages keep their size and nothing needs to be loaded.
  virtual bool HasPixels() const = 0;
  // A new page, transparent at first; and one that holds an image.
  virtual Texture CreatePage(PixelSize size) = 0;
  virtual Texture CreatePage(const Image& image) = 0;
  // Copies an image into a page.
  virtual void Update(Texture page, int x, int y, const Image& image) = 0;
  // Grows with each of these copies: what is drawn from that page may look different now.
  int PageChanges = 0;
  // A new page that can be drawn to.
  virtual Texture CreateTarget(PixelSize size) = 0;
  virtual void Destroy(Texture page) = 0;

  // Draws to a target from now on, or to the screen again (None). Also ends the clip rectangle.
  virtual void SetTarget(Texture target) = 0;
  virtual void Clear(Color color) = 0;
  // Draws only inside that rectangle; null ends it.
  virtual void SetClip(const PixelRect* clip) = 0;
  // Three indices a triangle.
  virtual void Draw(Texture page, std::span<const Vertex> vertices, std::span<const int> indices) = 0;
  // Shows what was drawn since the last time.
  virtual void Present() = 0;
  // What was drawn to the current target so far.
  virtual Image Read() = 0;
  // A piece of a page, read back from the graphics card.
  virtual Image Read(Texture page, PixelRect part) = 0;

  // Begins anew on a graphics card that has lost what was on it. All pages and targets are gone.
  virtual void Reset() = 0;
};

}  // namespace engine
