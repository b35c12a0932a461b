// Sizes and places of screens and pages, in pixels.
#pragma once

namespace engine {

struct PixelSize {
  int Width = 0, Height = 0;
  // Systems give windows none now and then, while they are hidden or turned.
  bool HasArea() const { return Width > 0 && Height > 0; }
  bool operator==(const PixelSize&) const = default;
};

struct PixelRect {
  int X = 0, Y = 0, Width = 0, Height = 0;
  bool operator==(const PixelRect&) const = default;
};

}  // namespace engine
